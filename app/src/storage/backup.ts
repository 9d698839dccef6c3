import { BOARD_KEY } from '../utils/boardSync';
import { isRecord } from '../utils/isRecord';
import { isMadeByUser } from './isMadeByUser';
import { isSyncInternalKey } from './isSyncInternalKey';
import { replaceTexts, type Texts } from './replaceTexts';
import { serializeStorageValue } from './serializeStorageValue';
import { snapshotStorage } from './snapshotStorage';
import { parseOr, readText } from './storedText';

export type ImportMode = 'merge' | 'overwrite';

export const INVALID_BACKUP = 'invalid_import_shape';

/** Everything that belongs to the user, by storage key. */
export const readBackup = () => snapshotStorage(localStorage, isBackupKey);

/**
 * Stores what `combine` makes of a backup and the texts of this device, or throws and leaves everything as it
 * was. Keys that the backup lacks stay, unless `mode` is `overwrite`.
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
      // The sync engine reads the first two of these at its next start, and the dashboard the last one.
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

/** Whether this browser remembers its user (`nefo-remember-me`) stays with the browser, like a focus run. */
const isBackupKey = (key: string) =>
  key.startsWith('nefo-') &&
  key !== 'nefo-remember-me' &&
  !RUN_KEYS.includes(key) &&
  !isSyncInternalKey(key);

/** An import never switches the usage statistics on again that were switched off on this device. */
const isReplaceable = (key: string) =>
  isBackupKey(key) && !(key === 'nefo-send-stats' && readText(key) === 'false');

/** Reads the whole backup before anything is stored, and throws if it is none. */
function readTexts(file: string): Map<string, string> {
  const backup = parseOr<unknown>(file, null);
  if (!isRecord(backup)) throw new Error(INVALID_BACKUP);
  const keys = Object.keys(backup);
  // Another program's JSON file has none of our keys. An empty record may be the backup of an unused device.
  if (keys.length && !keys.some((key) => key.startsWith('nefo-'))) throw new Error(INVALID_BACKUP);
  return new Map(
    keys.filter(isReplaceable).map((key) => {
      const value = backup[key];
      // Screens cope with damaged records in a list. A value that is no list would hide every record.
      if (RECORD_LISTS.includes(key) && !isList(value)) throw new Error(INVALID_BACKUP);
      return [key, serializeStorageValue(key, value)];
    }),
  );
}

const isList = (value: unknown) =>
  Array.isArray(typeof value === 'string' ? parseOr<unknown>(value, null) : value);

/** Unless a focus run goes on here, the next one takes as long as was last chosen in the backup. */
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
