/*
 * Compares the texts from before a transfer with those in storage now and reports the difference
 * as a toast. The comparison goes key by key and pauses before each changed one, so long lists do
 * not block the page.
 */
import { SYNCED_STORAGE_KEYS } from '../../storage/syncKeys';
import { letPageWork } from '../../utils/letPageWork';
import {
  type ChangeCounts,
  diffSyncSnapshots,
  sumCountedChanges,
  summarizeChangeCategories,
} from '../merge/countChanges';
import { parseStoredJson } from './buildSyncPatch';
import { readSyncedRawValues, type SyncedTexts } from './readSynced';
import type { SyncContext, SyncDirection, SyncNotice } from './syncTypes';

/** Tells the user what has changed since these texts were stored. */
export async function showTransferred(
  { host }: Pick<SyncContext, 'host'>,
  direction: Exclude<SyncDirection, 'both'>,
  before: SyncedTexts,
  notify: SyncNotice,
) {
  if (!notify) return;
  // Storage is read once, before the first pause, so edits made during the count are not included.
  const counts = await countChanges(before, readSyncedRawValues(host.storage));
  const count = sumCountedChanges(counts);
  const categories = summarizeChangeCategories(counts);
  // With 'if_changed', a change that has categories but no count stays silent, as does no change
  // at all.
  if (count || (categories.length && notify !== 'if_changed')) {
    host.showToast({ kind: 'success', direction, count, categories });
  } else if (notify !== 'if_changed') host.showToast({ kind: 'no_change', direction });
}

/** Parses only the texts that differ, and lets the page react between them. */
async function countChanges(before: SyncedTexts, now: SyncedTexts): Promise<ChangeCounts> {
  const counts: ChangeCounts = {};
  for (const [index, key] of SYNCED_STORAGE_KEYS.entries()) {
    // Equal texts need neither parsing nor a pause.
    if (before[index] === now[index]) continue;
    await letPageWork();
    const [old, next] = [before, now].map((texts) => ({
      [key]: parseStoredJson(key, texts[index] ?? null) ?? undefined,
    }));
    Object.assign(counts, diffSyncSnapshots(old, next));
  }
  return counts;
}
