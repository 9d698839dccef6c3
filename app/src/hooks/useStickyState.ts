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
import { askBeforeLeaving } from '../storage/drafts';
import { reportLocalFailure } from '../storage/reportLocalFailure';
import {
  listenToStorage,
  parseOr,
  readText,
  type StorageAreaName,
  writeDefaultText,
  writeText,
} from '../storage/storedText';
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
  const [first] = useState(() => ({ key, text: readText(key, storage) }));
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
    /** Answers false when a change found no room. */
    save(write: typeof writeText): boolean {
      const before = stored.current;
      // Damaged parts of the value are stored again as they were, until the user changes them.
      const text = stringifyList(held.stored) ?? null;
      if (before.key === key && before.text === text) return true;
      stored.current = { key, text };
      try {
        write(key, text, storage, before.key === key ? before.text : undefined);
        return true;
      } catch (error) {
        // The value stays on the screen. It is stored with the next change, or when the page closes.
        stored.current = before;
        if (held.changedHere) reportLocalFailure(error);
        return !held.changedHere;
      }
    },

    leave(event: Event) {
      if (held.changedHere && !save(writeText)) askBeforeLeaving(event);
    },

    /** Reads storage again. Returns whether the stored text had changed. */
    follow() {
      const text = readText(key, storage);
      if (text === stored.current.text) return false;
      try {
        const value: Value = text === null ? defaultValue : JSON.parse(text);
        stored.current = { key, text };
        hold({
          value: readStored(key, value, defaultValue),
          stored: value,
          changedHere: false,
        });
      } catch (error) {
        console.warn('Error parsing storage change', error);
      }
      return true;
    },
  });

  useLayoutEffect(() => {
    if (held.changedHere) save(writeText);
  }, [held, save]);

  useLayoutEffect(() => {
    // Another window may have stored something since the first render read the key.
    if (stored.current.key !== key || !follow()) save(writeDefaultText);
    return listenToStorage((changed) => {
      if (changed === key || changed === null) follow();
    }, storage);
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
