import { type SetStateAction, useCallback, useState, useSyncExternalStore } from 'react';
import { keepUnreadable } from '../records/read/readList';
import { stringifyList } from '../records/stringifyList';
import { parseShared, shareParsed } from '../storage/parsedText';
import { reportLocalFailure } from '../storage/reportLocalFailure';
import { announceText, guards, listenToStorage, readText, storeText } from '../storage/storedText';

type Options<Value> = {
  /** Returns the value to store, for a list with entries that only this window has. */
  serialize?: (value: Value) => Value;
  /** Returns the changed value with the times of its changes. `history` is the update's option. */
  stamp?: (before: Value, next: Value, history: boolean) => Value;
  /** Replaces the message to the user when a change could not be stored. */
  onError?: (error: unknown) => void;
};

type UpdateOptions = { notifyError?: boolean; history?: boolean };

/**
 * A stored value that several windows, the desktop application and the sync engine change. Each
 * update applies to the value stored at that moment. It returns false if it could not be stored.
 *
 * Nothing here is asynchronous. The name and the third entry (`loaded`, which is always true) stay because
 * they are agreed with others, like the names in `interfaces.ts`.
 */
export function useAsyncStickyState<Value>(
  defaultValue: Value,
  key: string,
  { serialize, stamp, onError = reportLocalFailure }: Options<Value> = {},
) {
  const [store] = useState(() => createStore(defaultValue, key, serialize, stamp));
  const value = useSyncExternalStore(store.subscribe, store.read);

  const update = useCallback(
    (
      change: SetStateAction<Value>,
      { notifyError = true, history = false }: UpdateOptions = {},
    ) => {
      try {
        store.update(change, history);
        return true;
      } catch (error) {
        console.error('Error writing to localStorage', error);
        if (notifyError) onError(error);
        return false;
      }
    },
    [store, onError],
  );

  return [value, update, true] as const;
}

function createStore<Value>(
  defaultValue: Value,
  key: string,
  serialize: (value: Value) => Value = (value) => value,
  stamp: NonNullable<Options<Value>['stamp']> = (_before, next) => next,
) {
  // Comparing texts is faster than comparing long lists. The text of an unreadable value is never
  // kept here, so that no update can overwrite it.
  let committed: { value: Value; text: string | null } = { value: defaultValue, text: null };
  let onChange = () => {};
  follow();

  return {
    read: () => committed.value,
    subscribe(listener: () => void) {
      onChange = listener;
      const stop = listenToStorage((changed) => {
        if (changed === key || changed === null) follow();
      });
      follow();
      return stop;
    },
    update(change: SetStateAction<Value>, history: boolean) {
      // A damaged list is mended before it is read, or the error tells that there is no room for that.
      guards.get(key)?.();
      const stored = localStorage.getItem(key);
      const isKnown = stored === null || stored === committed.text;
      const base = isKnown ? committed.value : takeOver(stored);
      let next = change instanceof Function ? change(base) : change;
      let text = stored;
      if (next !== base || stored === null) {
        next = keepUnreadable(base, stamp(base, next, history));
        const saved = keepUnreadable(base, serialize(next));
        text = stringifyList(saved);
        // If another window has removed the key, that must not be announced as a change by this window.
        if (text !== stored) storeText(key, text, 'local', isKnown ? committed.text : stored);
        // The browser returns its own copy of the text. Later comparisons with the stored text then
        // find the same copy on both sides, and need not read a megabyte.
        text = localStorage.getItem(key) ?? text;
        shareParsed(key, text, saved);
      }
      commit(next, text);
      if (text !== stored) announceText(key);
    },
  };

  function follow() {
    const text = readText(key);
    if (text === committed.text) return;
    try {
      commit(takeOver(text), text);
    } catch (error) {
      console.warn('Error reading stored state', error);
    }
  }

  function commit(value: Value, text: string | null) {
    committed = { value, text };
    onChange();
  }

  function takeOver(text: string | null): Value {
    const stored = text === null ? defaultValue : (parseShared(key, text) as Value);
    return withUnsaved(stored, committed.value, serialize(committed.value));
  }
}

/** Adds the entries that only this window has, which `serialize` leaves out. */
function withUnsaved<Value>(stored: Value, held: Value, saved: Value): Value {
  if (held === saved || !isList(held) || !isList(saved) || !isList(stored)) return stored;
  const known = new Set([...saved, ...stored].map(idText));
  const entries: Entry[] = [...stored];
  for (const [place, entry] of held.entries()) {
    if (!known.has(idText(entry))) entries.splice(place, 0, entry);
  }
  return keepUnreadable(stored, entries) as Value;
}

type Entry = { id: string | number };

function isList(value: unknown): value is readonly Entry[] {
  return Array.isArray(value);
}

const idText = ({ id }: Entry) => String(id);
