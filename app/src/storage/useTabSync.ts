import { type SetStateAction, useCallback, useEffect } from 'react';
import { useStickyState } from '../hooks/useStickyState';
import { normalizeTabList } from '../records/card/boardTabs';
import { readStored } from '../records/read/readStored';
import { type StoredTabList, stampPartitionList } from '../utils/boardSync';
import { reportLocalFailure } from './reportLocalFailure';
import { parseOr, readText, writeText } from './storedText';

/**
 * The names of the board's tabs. Each change is stamped, so that edits made on two devices both
 * survive; while `enabled`, a list of an older shape is brought into the stamped one.
 */
export function useTabSync(key: string, enabled: boolean, defaultNames = NO_TABS) {
  const [stored] = useStickyState<StoredTabList>({ tabs: defaultNames, updatedAt: 0 }, key);
  const names = normalizeTabList(stored, defaultNames);

  const setNames = useCallback(
    (change: SetStateAction<string[]>) => {
      // Another window may have changed the tabs since this one drew them.
      const stored = parseOr<StoredTabList>(readText(key), defaultNames);
      const list = readStored(key, stored, defaultNames);
      const before = normalizeTabList(list, defaultNames);
      const next = change instanceof Function ? change(before) : change;
      try {
        writeText(key, JSON.stringify(stampPartitionList(list, next)));
      } catch (error) {
        reportLocalFailure(error);
      }
    },
    [key, defaultNames],
  );

  useEffect(() => {
    if (!enabled) return;
    if (Array.isArray(stored)) {
      console.log(`[useTabSync] Migrating ${key} to object format...`);
      setNames((tabs) => tabs);
    } else if (normalizeTabList(stored).length && !('tabs' in stored)) {
      console.log(`[useTabSync] Recovering corrupted legacy object for ${key}...`);
      setNames((tabs) => tabs);
    }
  }, [enabled, stored, key, setNames]);

  return [names, setNames] as const;
}

const NO_TABS: string[] = [];
