import {
  type SetStateAction,
  useCallback,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { keepUnread } from '../records/read/readList';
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

/**
 * A setting or a small record that all windows share. For lists that several writers change at
 * once, use `useAsyncStickyState`.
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
      const value = keepUnread(before.value, next);
      return { value, stored: value, changedHere: true };
    });
  }, []);

  const save = useEffectEvent((write: typeof writeText) => {
    const before = stored.current;
    // Damaged parts of the value are stored again as they were, until the user changes them.
    const text = stringifyList(held.stored) ?? null;
    if (before.key === key && before.text === text) return;
    stored.current = { key, text };
    try {
      write(key, text, storage, before.key === key ? before.text : undefined);
    } catch (error) {
      // The value stays on the screen, and the next change tries to store it again.
      stored.current = before;
      if (held.changedHere) reportLocalFailure(error);
    }
  });

  /** Reads storage again. Returns whether the stored text had changed. */
  const follow = useEffectEvent(() => {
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
  });

  useLayoutEffect(() => {
    if (held.changedHere) save(writeText);
  }, [held]);

  useLayoutEffect(() => {
    // Another window may have stored something since the first render read the key.
    if (stored.current.key !== key || !follow()) save(writeDefaultText);
    return listenToStorage((changed) => {
      if (changed === key) follow();
    }, storage);
  }, [key, storage]);

  return [held.value, setValue] as const;
}
