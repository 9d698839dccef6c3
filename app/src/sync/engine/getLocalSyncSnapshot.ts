import { isMadeByUser } from '../../storage/isMadeByUser';
import { SYNCED_STORAGE_KEYS } from '../../storage/syncKeys';
import { isRecord } from '../../utils/isRecord';
import { buildLocalDataSnapshot } from '../known/readSynced';
import type { LocalSyncSnapshot, SyncContext } from '../known/syncTypes';

/** Default values, which pages store when they start, do not count as data. */
export function getLocalSyncSnapshot({ host }: Pick<SyncContext, 'host'>): LocalSyncSnapshot {
  const values = buildLocalDataSnapshot(host.storage);
  const meta = values['nefo-sync-meta'];
  return {
    localMeta: isRecord(meta) ? meta : {},
    hasLocalData: SYNCED_STORAGE_KEYS.some((key) => isMadeByUser(key, values[key])),
  };
}

/** Whether the user changed anything here later than on any device of the account. */
export function shouldPromptForNewLocalData(
  { host }: Pick<SyncContext, 'host'>,
  localMeta: unknown,
  remoteMeta: unknown,
): boolean {
  if (!isRecord(localMeta)) return false;
  const values = buildLocalDataSnapshot(host.storage);
  const known = isRecord(remoteMeta) ? remoteMeta : {};
  return SYNCED_STORAGE_KEYS.some(
    (key) => Number(localMeta[key]) > Number(known[key] ?? 0) && isMadeByUser(key, values[key]),
  );
}
