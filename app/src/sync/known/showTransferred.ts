import { SYNCED_STORAGE_KEYS } from '../../storage/syncKeys';
import type { SyncedValues } from '../merge/buildMergePlan';
import {
  diffSyncSnapshots,
  sumCountedChanges,
  summarizeChangeCategories,
} from '../merge/countChanges';
import { parseStoredJson } from './buildSyncPatch';
import { readSyncedRawValues, type SyncedTexts } from './readSynced';
import type { SyncContext, SyncDirection, SyncNotice } from './syncTypes';

/** Tells the user what has changed since these texts were stored. */
export function showTransferred(
  { host }: Pick<SyncContext, 'host'>,
  direction: Exclude<SyncDirection, 'both'>,
  before: SyncedTexts,
  notify: SyncNotice,
) {
  if (!notify) return;
  const counts = diffSyncSnapshots(...parseChanged(before, readSyncedRawValues(host.storage)));
  const count = sumCountedChanges(counts);
  const categories = summarizeChangeCategories(counts);
  if (count || (categories.length && notify !== 'if_changed')) {
    host.showToast({ kind: 'success', direction, count, categories });
  } else if (notify !== 'if_changed') host.showToast({ kind: 'no_change', direction });
}

/** Parses only the texts that differ. */
function parseChanged(before: SyncedTexts, now: SyncedTexts): [SyncedValues, SyncedValues] {
  const changed = [...SYNCED_STORAGE_KEYS.entries()].filter(
    ([index]) => before[index] !== now[index],
  );
  const parse = (texts: SyncedTexts) =>
    Object.fromEntries(
      changed.map(([index, key]) => [key, parseStoredJson(key, texts[index] ?? null) ?? undefined]),
    );
  return [parse(before), parse(now)];
}
