/*
 * Keeps the sizes of the stored keys, and the entries of those that are open, up to date for a
 * component. A timer counts the keys in small groups, and a change in the storage counts the
 * affected ones again; both replace a key through `withInspected`, which also restores the order.
 * Opening a key parses its list at once and prepares its search texts later, except on touch
 * devices.
 */
import { useCallback, useEffect, useState } from 'react';
import { whenIdle } from '../../../services/whenIdle';
import { listenToStorage, readText } from '../../../storage/storedText';
import { TRASH_KEY } from '../../../storage/trash';
import { prefersReducedEffects } from '../../../ui/motion';
import { getByteLength } from './getByteLength';
import { type InspectedEntry, parseInspectedValue } from './parseInspectedValue';
import { entrySearchText } from './searchStorage';
import { type InspectedKey, listInspectedKeys, type StorageKey } from './storageKeys';

const KEYS_AT_ONCE = 5;
/**
 * Progress takes at least this long to reach 100, even if the counting is done sooner.
 */
const SHOWN_MS = 2000;
const TEXTS_AT_ONCE = 250;

/** The keys that take room on this device, which follow every change. All are counted once `progress` is 100. */
export function useInspectedKeys(isTouch: boolean, isTrashOpen: boolean) {
  // An open trash starts with an empty list of entries, which marks it as open, so the first count
  // parses it.
  const [keys, setKeys] = useState<readonly InspectedKey[]>(isTrashOpen ? [OPEN_TRASH] : []);
  const [progress, setProgress] = useState(0);

  useEffect(() => {
    const timer = scanStorage();
    // A change without a key may concern the whole storage, so all keys are read again.
    const stop = listenToStorage((changed) =>
      updateInspectedKeys(listInspectedKeys().filter((key) => changed === key || changed === null)),
    );
    return () => {
      stop();
      clearInterval(timer);
    };

    function scanStorage() {
      const waiting = listInspectedKeys();
      const { length } = waiting;
      const shownMs = isTouch || prefersReducedEffects() ? 0 : SHOWN_MS;
      const start = performance.now();
      const timer = setInterval(() => {
        updateInspectedKeys(waiting.splice(0, KEYS_AT_ONCE));
        const counted = 1 - waiting.length / length;
        // The slower of the two sets the progress. With 9 keys, the first round leaves 4, so 5/9
        // are counted, but after 16 of 2000 ms it still shows 0. Without a minimum time, the
        // division gives Infinity and only the count matters.
        const shown = Math.min(counted, (performance.now() - start) / shownMs);
        setProgress(Math.floor(shown * 100));
        if (shown === 1) clearInterval(timer);
      }, 16);
      return timer;
    }

    function updateInspectedKeys(changed: readonly StorageKey[]) {
      // Starts from the latest state, so a key opened between two rounds stays open.
      setKeys((keys) => changed.reduce((all, key) => withInspected(all, key, isTouch), keys));
    }
  }, [isTouch]);

  const toggle = useCallback(
    ({ key: toggled, entries: shown }: InspectedKey) => {
      const entries = shown ? null : parseInspectedValue(toggled, readText(toggled));
      setKeys((keys) => keys.map((key) => (key.key === toggled ? { ...key, entries } : key)));
      if (entries && !isTouch) prepareSearch(entries);
    },
    [isTouch],
  );

  return { keys, progress, toggle };
}

/** Stands for the trash until it is counted. */
const OPEN_TRASH: InspectedKey = { key: TRASH_KEY, size: 0, entries: [] };

/**
 * A key without a text leaves the list, except for the trash, which then counts as empty. On touch
 * devices, the size is the number of characters instead of bytes.
 */
function withInspected(keys: readonly InspectedKey[], key: StorageKey, isTouch: boolean) {
  const others = keys.filter((other) => other.key !== key);
  const text = readText(key) ?? (key === TRASH_KEY ? '[]' : null);
  if (text === null) return others;
  const isOpen = keys.some((known) => known.key === key && known.entries);
  const inspected = {
    key,
    size: isTouch ? text.length : getByteLength(text),
    entries: isOpen ? parseInspectedValue(key, text) : null,
  };
  return [...others, inspected].sort(compareKeys);
}

const compareKeys = (left: InspectedKey, right: InspectedKey) =>
  Number(right.key === TRASH_KEY) - Number(left.key === TRASH_KEY) || right.size - left.size;

/**
 * Prepares the texts of entries while the page is at rest, so that the first letter of a search doesn't wait
 * for thousands of them.
 */
function prepareSearch(entries: readonly InspectedEntry[]) {
  // Each group waits for its own quiet moment, so 600 entries take three. `entrySearchText`
  // remembers the texts, and a search that comes earlier writes those it lacks.
  whenIdle(() => {
    entries.slice(0, TEXTS_AT_ONCE).forEach(entrySearchText);
    if (entries.length > TEXTS_AT_ONCE) prepareSearch(entries.slice(TEXTS_AT_ONCE));
  });
}
