import { type SetStateAction, useCallback, useState, useSyncExternalStore } from 'react';
import { keepUnread } from '../records/read/readList';
import { stringifyList } from '../records/stringifyList';
import { parseShared, shareParsed } from '../storage/parsedText';
import { reportLocalFailure } from '../storage/reportLocalFailure';
import { announceText, listenToStorage, readText, storeText } from '../storage/storedText';
import { BOARD_KEY, type StampedItem, stampBoardItems } from '../utils/boardSync';

type Options<Value> = {
  /** Returns the value to store, for a list with entries that only this window has. */
  serialize?: (value: Value) => Value;
  /** Replaces the message to the user when a change could not be stored. */
  onError?: (error: unknown) => void;
};

type UpdateOptions = { notifyError?: boolean; history?: boolean };

/**
 * A stored value that several windows, the desktop application and the sync engine change. Each
 * update applies to the value stored at that moment. It returns false if it could not be stored.
 */
export function useAsyncStickyState<Value>(
  defaultValue: Value,
  key: string,
  { serialize, onError = reportLocalFailure }: Options<Value> = {},
) {
  const [store] = useState(() => createStore(defaultValue, key, serialize));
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

  // The third entry tells whether the value was read yet, which the first render already does.
  return [value, update, true] as const;
}

function createStore<Value>(
  defaultValue: Value,
  key: string,
  serialize: (value: Value) => Value = (value) => value,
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
      const stored = localStorage.getItem(key);
      const isKnown = stored === null || stored === committed.text;
      const base = isKnown ? committed.value : takeOver(stored);
      let next = change instanceof Function ? change(base) : change;
      let text = stored;
      if (next !== base || stored === null) {
        if (key === BOARD_KEY) next = stampCards(serialize(base), next, serialize(next), history);
        next = keepUnread(base, next);
        const saved = keepUnread(base, serialize(next));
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

/**
 * Adds cards whose image is still loading: only this window has them, so nobody can have deleted them.
 */
function withUnsaved<Value>(stored: Value, held: Value, saved: Value): Value {
  if (held === saved || !isCardList(held) || !isCardList(saved) || !isCardList(stored)) {
    return stored;
  }
  const known = new Set([...saved, ...stored].map(idText));
  const cards: StampedItem[] = [...stored];
  for (const [place, card] of held.entries()) {
    if (!known.has(idText(card))) cards.splice(place, 0, card);
  }
  return keepUnread(stored, cards) as Value;
}

function stampCards<Value>(before: Value, next: Value, saved: Value, history: boolean): Value {
  if (!isCardList(before) || !isCardList(next) || !isCardList(saved)) return next;
  const stamped = stampBoardItems(before, saved, Date.now(), { history });
  const stamps = new Map(stamped.map((card) => [idText(card), card._boardSync]));
  return next.map((card) => {
    const _boardSync = stamps.get(idText(card));
    return _boardSync && _boardSync !== card._boardSync ? { ...card, _boardSync } : card;
  }) as Value;
}

function isCardList(value: unknown): value is readonly StampedItem[] {
  return Array.isArray(value);
}

const idText = ({ id }: StampedItem) => String(id);
