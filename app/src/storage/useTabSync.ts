import { type SetStateAction, useCallback, useEffect } from 'react';
import { useStickyState } from '../hooks/useStickyState';
import { normalizeTabList } from '../records/boardTabs';
import { type StoredTabList, stampPartitionList } from '../utils/boardSync';

/**
 * The names of the board's tabs. Each change is stamped, so that edits made on two devices both
 * survive; while `enabled`, a list of an older shape is brought into the stamped one.
 */
export function useTabSync(key: string, enabled: boolean, defaultNames = NO_TABS) {
  const [stored, store] = useStickyState<StoredTabList>({ tabs: defaultNames, updatedAt: 0 }, key);
  const names = normalizeTabList(stored, defaultNames);

  const setNames = useCallback(
    (change: SetStateAction<string[]>) =>
      store((list) => {
        const next =
          change instanceof Function ? change(normalizeTabList(list, defaultNames)) : change;
        return stampPartitionList(list, next);
      }),
    [store, defaultNames],
  );

  useEffect(() => {
    if (!enabled) return;
    const found = normalizeTabList(stored);
    if (Array.isArray(stored)) {
      console.log(`[useTabSync] Migrating ${key} to object format...`);
      setNames(found);
    } else if (found.length && !('tabs' in stored)) {
      console.log(`[useTabSync] Recovering corrupted legacy object for ${key}...`);
      setNames(found);
    }
  }, [enabled, stored, key, setNames]);

  return [names, setNames] as const;
}

const NO_TABS: string[] = [];
