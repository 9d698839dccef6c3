import { useEffect, useState } from 'react';
import { whenIdle } from '../../../services/whenIdle';
import { listenToStorage, readText } from '../../../storage/storedText';
import { TRASH_KEY } from '../../../storage/trash';
import { prefersReducedEffects } from '../../../ui/motion';
import { BOARD_KEY } from '../../../utils/boardSync';
import { getByteLength } from './getByteLength';
import { type InspectedEntry, readInspectedEntries } from './readInspectedEntries';
import { getSearchText } from './searchStorage';
import { INSPECTED_KEYS, type InspectedKey, type StorageKey } from './storageKeys';

const KEYS_AT_ONCE = 5;
const SHOWN_MS = 2000;

/** What takes room on this device, as it is at every moment. Counting goes on until `progress` is 100. */
export function useInspectedKeys(isTouch: boolean) {
  const [keys, setKeys] = useState<readonly InspectedKey[]>([]);
  const [progress, setProgress] = useState(0);

  useEffect(() => {
    const inspect = (key: StorageKey) => setKeys((keys) => withInspected(keys, key, isTouch));
    const stop = listenToStorage((changed) => {
      for (const key of INSPECTED_KEYS) if (changed === key || changed === null) inspect(key);
    });

    const waiting = [...INSPECTED_KEYS];
    const shownMs = isTouch || prefersReducedEffects() ? 0 : SHOWN_MS;
    const start = performance.now();
    const timer = setInterval(() => {
      waiting.splice(0, KEYS_AT_ONCE).forEach(inspect);
      const counted = 1 - waiting.length / INSPECTED_KEYS.length;
      const shown = Math.min(counted, (performance.now() - start) / shownMs);
      setProgress(Math.floor(shown * 100));
      if (shown === 1) clearInterval(timer);
    }, 16);
    return () => {
      stop();
      clearInterval(timer);
    };
  }, [isTouch]);

  const toggle = (toggled: InspectedKey) => {
    const entries = toggled.entries ? null : listEntries(toggled.key);
    setKeys((keys) => keys.map((key) => (key.key === toggled.key ? { ...key, entries } : key)));
    // The first letter of a search then need not wait for thousands of texts.
    if (!isTouch) whenIdle(() => entries?.forEach(getSearchText));
  };

  return { keys, progress, toggle };
}

function withInspected(keys: readonly InspectedKey[], key: StorageKey, isTouch: boolean) {
  const others = keys.filter((other) => other.key !== key);
  const text = readText(key) ?? (key === TRASH_KEY ? '[]' : null);
  if (text === null) return others;
  const isOpen = keys.some((known) => known.key === key && known.entries);
  const inspected = {
    key,
    size: isTouch ? text.length : getByteLength(text),
    entries: isOpen ? listEntries(key) : null,
  };
  return [...others, inspected].sort(compareKeys);
}

const compareKeys = (left: InspectedKey, right: InspectedKey) =>
  Number(right.key === TRASH_KEY) - Number(left.key === TRASH_KEY) || right.size - left.size;

/** Of the cards, the one that takes most room comes first. */
function listEntries(key: StorageKey): InspectedEntry[] {
  const entries = readInspectedEntries(key);
  if (key !== BOARD_KEY) return entries;
  const sizes = new Map(
    entries.map((entry) => [entry, getByteLength(JSON.stringify(entry.record))]),
  );
  return entries.sort((left, right) => (sizes.get(right) ?? 0) - (sizes.get(left) ?? 0));
}
