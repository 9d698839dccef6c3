import { BOARD_KEY } from '../utils/boardSync';
import { isRecord } from '../utils/isRecord';
import { isMadeByUser } from './isMadeByUser';
import { replaceTexts, type Texts } from './replaceTexts';
import { serializeStorageValue } from './serializeStorageValue';
import { snapshotStorage } from './snapshotStorage';
import { parseOr, readText } from './storedText';
import { isSyncInternalKey } from './syncKeys';

export type ImportMode = 'merge' | 'overwrite';

export const INVALID_BACKUP = 'invalid_import_shape';

/** Everything that belongs to the user, by storage key. */
export const readBackup = () => snapshotStorage(localStorage, isBackupKey);

/**
 * Stores what `combine` makes of a backup and the texts of this device, or throws and leaves everything as it
 * was. What the backup lacks stays, unless it is to overwrite.
 */
export async function restoreBackup(
  file: string,
  mode: ImportMode,
  combine: (backup: Texts, here: Texts) => Texts,
) {
  const backup = readTexts(file);
  const isOverwrite = mode === 'overwrite';
  if (isOverwrite && !backup.size) throw new Error(INVALID_BACKUP);
  const here = Object.keys(localStorage).filter(isBackupKey);
  const restored = combine(backup, new Map(here.map((key) => [key, readText(key)])));
  const gone = Object.keys(localStorage).filter(
    (key) => isSyncInternalKey(key) || (isOverwrite && isReplaceable(key)),
  );
  await replaceTexts(
    new Map([
      ...gone.map((key) => [key, null] as const),
      ...restored,
      ...prepareTimer(backup.get('nefo-timer-custom-duration')),
      // The next start of the sync engine asks for these two, and the dashboard for the last.
      ['nefo-sync-paused', 'true'],
      ['nefo-import-overwrite-cloud', isOverwrite ? 'true' : null],
      ['nefo-import-success', 'true'],
    ]),
  );
}

/** Whether this device holds tasks, cards or searches. */
export function hasLocalData(): boolean {
  if (readText('nefo-sync-local-cleared-at') !== null) return false;
  return [...RECORD_LISTS, 'nefo-recent-archive-searches'].some((key) => {
    const list = parseOr<unknown>(readText(key), null);
    return Array.isArray(list) && list.length > 0;
  });
}

/** Whether a backup would take the place of anything that the user has made on this device. */
export function replacesLocalData(file: string): boolean {
  const backup = parseOr<unknown>(file, null);
  return (
    isRecord(backup) &&
    Object.keys(backup).some((key) => {
      const text = readText(key);
      const isMade = isMadeByUser(key, parseOr<unknown>(text, null));
      return isMade && serializeStorageValue(key, backup[key]) !== text;
    })
  );
}

const RECORD_LISTS = ['nefo-tasks', 'nefo-archived-tasks', 'nefo-cancelled-tasks', BOARD_KEY];

/** A focus run belongs to the browser in which it was started, unlike the timer's settings. */
const RUN_KEYS = [
  'nefo-timer-active',
  'nefo-timer-alert',
  'nefo-timer-endtime',
  'nefo-timer-last-completed',
  'nefo-timer-mode',
  'nefo-timer-paused-left',
  'nefo-timer-saved-focus',
  'nefo-timer-session',
  'nefo-timer-session-duration',
  'nefo-timer-until-target',
];

/** Being remembered is a matter between the user and this device. */
const isBackupKey = (key: string) =>
  key.startsWith('nefo-') &&
  key !== 'nefo-remember-me' &&
  !RUN_KEYS.includes(key) &&
  !isSyncInternalKey(key);

/** Whoever has switched the usage statistics off here finds them off after every import. */
const isReplaceable = (key: string) =>
  isBackupKey(key) && !(key === 'nefo-send-stats' && readText(key) === 'false');

/** All is read before anything is written. */
function readTexts(file: string): Map<string, string> {
  const backup = parseOr<unknown>(file, null);
  if (!isRecord(backup)) throw new Error(INVALID_BACKUP);
  const keys = Object.keys(backup);
  // Many a file holds a record, and only an empty one may be a backup without any of our keys.
  if (keys.length && !keys.some((key) => key.startsWith('nefo-'))) throw new Error(INVALID_BACKUP);
  return new Map(
    keys.filter(isReplaceable).map((key) => {
      const value = backup[key];
      // Its readers cope with damaged records, but what is no list at all would hide every record.
      if (RECORD_LISTS.includes(key) && !isList(value)) throw new Error(INVALID_BACKUP);
      return [key, serializeStorageValue(key, value)];
    }),
  );
}

const isList = (value: unknown) =>
  Array.isArray(typeof value === 'string' ? parseOr<unknown>(value, null) : value);

/** Where no run goes on, the next one is as long as the backup's user last chose. */
function prepareTimer(minutes = ''): [key: string, text: string][] {
  const isIdle = ['nefo-timer-endtime', 'nefo-timer-paused-left'].every(
    (key) => parseOr<unknown>(readText(key), null) === null,
  );
  if (!isIdle || !Number(minutes)) return [];
  return [
    ['nefo-timer-mode', '"focus"'],
    ['nefo-timer-session-duration', String(Number(minutes) * 60)],
  ];
}
