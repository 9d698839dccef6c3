import type { BoardItem } from '../../records/card/boardItem';
import { toSendable } from '../../records/toSendable';
import { readText } from '../../storage/storedText';
import { isSyncedKey } from '../../storage/syncKeys';
import { BOARD_KEY, initializeBoardItem } from '../../utils/boardSync';
import { isRecord } from '../../utils/isRecord';
import { letPageWork } from '../../utils/letPageWork';
import { canonicalJson } from '../merge/canonicalJson';
import type { SyncPatch } from './wireRecords';

type PatchOptions = {
  /** The missing keys that are to be removed from the cloud; without it, all of them. */
  deletedKeys?: ReadonlySet<string>;
  /** The texts to send, where storage may have changed since they were read. */
  values?: Readonly<Record<string, string | null>>;
};

export function buildSyncPatch(
  keys: readonly string[],
  { deletedKeys, values }: PatchOptions = {},
): SyncPatch {
  const getText = (key: string) => (values ? (values[key] ?? null) : readText(key));
  const patch: [string, unknown][] = [];
  for (const key of keys) {
    if (!isSyncedKey(key) || key === 'nefo-sync-meta') continue;
    const text = getText(key);
    if (text === null) {
      if (deletedKeys?.has(key) ?? true) patch.push([key, null]);
      continue;
    }
    const value = parseStoredJson(key, toSendable(text));
    if (value !== null || text === 'null') patch.push([key, withStamps(key, value)]);
  }
  const meta = parseStoredJson('nefo-sync-meta', getText('nefo-sync-meta'));
  return Object.fromEntries(meta === null ? patch : [...patch, ['nefo-sync-meta', meta]]);
}

/** The same with pauses, in which the page can react to the user. */
export async function buildLongPatch(
  keys: readonly string[],
  options: PatchOptions,
): Promise<SyncPatch> {
  const patch: SyncPatch = {};
  for (const key of keys) {
    Object.assign(patch, buildSyncPatch([key], options));
    await letPageWork();
  }
  return patch;
}

const withStamps = (key: string, value: unknown) =>
  key === BOARD_KEY && Array.isArray(value)
    ? value.map((card) => (isRecord(card) ? initializeBoardItem(card as BoardItem) : card))
    : value;

/** Null for a missing text, and for one that is damaged. */
export function parseStoredJson(key: string, text: string | null): unknown {
  try {
    return JSON.parse(text ?? 'null');
  } catch {
    console.warn('[Sync] Invalid JSON', key);
    return null;
  }
}

/** Whether two stored texts say the same, whoever wrote their members in which order. */
export function isSameStoredValue(left: string | null, right: string | null): boolean {
  if (left === right) return true;
  if (left === null || right === null) return false;
  try {
    return canonicalJson(JSON.parse(left)) === canonicalJson(JSON.parse(right));
  } catch {
    return false;
  }
}

export function getStableMetaSignature(meta: unknown): string {
  if (!isRecord(meta)) return '';
  const times = Object.entries(meta).filter(([, time]) => typeof time === 'number');
  return JSON.stringify(times.sort(([left], [right]) => left.localeCompare(right)));
}
