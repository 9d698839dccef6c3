import { BOARD_KEY } from '../utils/boardSync';
import { isRecord } from '../utils/isRecord';
import { replaceTexts } from './replaceTexts';
import { serializeStorageValue } from './serializeStorageValue';
import { snapshotStorage } from './snapshotStorage';
import { parseOr, readText } from './storedText';
import { isSyncInternalKey } from './syncKeys';

export type ImportMode = 'merge' | 'overwrite';

export const INVALID_BACKUP = 'invalid_import_shape';

/** Everything that belongs to the user, by storage key. */
export const readBackup = () => snapshotStorage(localStorage, isBackupKey);

/**
 * Stores all that a backup holds, or throws and leaves everything as it was. What the backup lacks
 * stays, unless it is to overwrite.
 */
export async function restoreBackup(file: string, mode: ImportMode) {
  const restored = readTexts(parseOr<unknown>(file, null));
  const isOverwrite = mode === 'overwrite';
  if (isOverwrite && !restored.length) throw new Error(INVALID_BACKUP);
  const gone = Object.keys(localStorage).filter(
    (key) => isSyncInternalKey(key) || (isOverwrite && isBackupKey(key)),
  );
  await replaceTexts(
    new Map([
      ...gone.map((key) => [key, null] as const),
      ...restored,
      // The next start of the sync engine asks for these two, and the dashboard for the last.
      ['nefo-sync-paused', 'true'],
      ['nefo-import-overwrite-cloud', isOverwrite ? 'true' : null],
      ['nefo-import-success', 'true'],
    ]),
  );
}

/** Whether an import could take the place of anything that the user wrote. */
export function hasLocalData(): boolean {
  if (readText('nefo-sync-local-cleared-at') !== null) return false;
  return [...RECORD_LISTS, 'nefo-recent-archive-searches'].some((key) => {
    const list = parseOr<unknown>(readText(key), null);
    return Array.isArray(list) && list.length > 0;
  });
}

const RECORD_LISTS = ['nefo-tasks', 'nefo-archived-tasks', 'nefo-cancelled-tasks', BOARD_KEY];

/** Being remembered is a matter between the user and this device. */
const isBackupKey = (key: string) =>
  key.startsWith('nefo-') && key !== 'nefo-remember-me' && !isSyncInternalKey(key);

/** All is read before anything is written. */
function readTexts(backup: unknown): [key: string, text: string][] {
  if (!isRecord(backup)) throw new Error(INVALID_BACKUP);
  return Object.entries(backup)
    .filter(([key]) => isBackupKey(key))
    .map(([key, value]) => {
      if (RECORD_LISTS.includes(key) && !isRecordList(value)) throw new Error(INVALID_BACKUP);
      return [key, serializeStorageValue(key, value)];
    });
}

function isRecordList(value: unknown): boolean {
  const list = typeof value === 'string' ? parseOr<unknown>(value, null) : value;
  return Array.isArray(list) && list.every(isRecord);
}
