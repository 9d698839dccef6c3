import {
  type SetStateAction,
  useCallback,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { keepUnreadable } from '../records/read/readList';
import { readStored } from '../records/read/readStored';
import { stringifyList } from '../records/stringifyList';
import { reportLocalFailure } from '../storage/reportLocalFailure';
import {
  listenToStorage,
  parseOr,
  readText,
  type StorageAreaName,
  writeDefaultText,
  writeText,
} from '../storage/storedText';
import {
  addUnsaved,
  findUnsaved,
  keepUnsaved,
  listenToUnsaved,
  readUnsaved,
} from '../storage/unsavedChanges';
import { useStableFunctions } from './useStableFunctions';

/**
 * A setting or a small record that all windows share. For lists that several writers change at
 * once, use `useAsyncStickyState`. The last answer is whether this window has made the newest change.
 */
export function useStickyState<Value>(
  defaultValue: Value,
  key: string,
  { storage = 'local' }: { storage?: StorageAreaName } = {},
) {
  const [first] = useState(() => ({ key, text: readText(key, storage), unsaved: '' }));
  const [held, hold] = useState(() => {
    const value = parseOr(first.text, defaultValue);
    return { value: readStored(key, value, defaultValue), stored: value, changedHere: false };
  });
  const stored = useRef(first);

  const setValue = useCallback((change: SetStateAction<Value>) => {
    hold((before) => {
      const next = change instanceof Function ? change(before.value) : change;
      if (Object.is(next, before.value)) return before;
      const value = keepUnreadable(before.value, next);
      return { value, stored: value, changedHere: true };
    });
  }, []);

  // No effect events: Firefox fires events of the window even during a render that reads page storage,
  // and none can be called then.
  const { save, leave, follow } = useStableFunctions({
    save(write: typeof writeText) {
      const before = stored.current;
      // Damaged parts of the value are stored again as they were, until the user changes them.
      const text = stringifyList(held.stored) ?? null;
      const isStored = before.key === key && before.text === text;
      // The user may have taken back what could not be stored.
      const isTakenBack = held.changedHere && before.unsaved;
      if (isStored && !isTakenBack) return;
      stored.current = { ...before, key, text };
      try {
        write(key, text, storage, before.key === key ? before.text : undefined);
        setUnsaved('');
      } catch (error) {
        stored.current = before;
        if (!held.changedHere) return;
        // The value stays on the screen. It is stored with the next change, or when the page closes or opens again.
        setUnsaved(findUnsaved(parseOr(before.text, defaultValue), parseOr(text, null)));
        reportLocalFailure(error);
      }
    },

    leave() {
      if (held.changedHere) save(writeText);
    },

    /** Reads storage again. Returns whether something has changed there, or in what could not be stored. */
    follow() {
      const before = stored.current;
      const text = readText(key, storage);
      const unsaved = readUnsaved(key);
      if (text === before.text && unsaved === before.unsaved) return false;
      try {
        const value: Value = text === null ? defaultValue : JSON.parse(text);
        const isDeleted = text === null && before.text !== null;
        const whole =
          unsaved && !isDeleted
            ? addUnsaved(value, unsaved, parseOr(before.text, defaultValue))
            : value;
        stored.current = { key, text, unsaved };
        const changedHere = whole !== value;
        if (!changedHere) setUnsaved('');
        hold({ value: readStored(key, whole, defaultValue), stored: whole, changedHere });
      } catch (error) {
        console.warn('Error parsing storage change', error);
      }
      return true;
    },
  });

  function setUnsaved(unsaved: string) {
    if (unsaved === stored.current.unsaved) return;
    stored.current = { ...stored.current, unsaved };
    keepUnsaved(key, unsaved);
  }

  useLayoutEffect(() => {
    if (held.changedHere) save(writeText);
  }, [held, save]);

  useLayoutEffect(() => {
    // Another window may have stored something since the first render read the key.
    if (stored.current.key !== key || !follow()) save(writeDefaultText);
    const stop = listenToStorage((changed) => {
      if (changed === key || changed === null) follow();
    }, storage);
    const stopUnsaved = listenToUnsaved(follow);
    return () => {
      stop();
      stopUnsaved();
    };
  }, [key, storage, save, follow]);

  useEffect(() => {
    window.addEventListener('beforeunload', leave);
    window.addEventListener('pagehide', leave);
    return () => {
      window.removeEventListener('beforeunload', leave);
      window.removeEventListener('pagehide', leave);
    };
  }, [leave]);

  return [held.value, setValue, held.changedHere] as const;
}
