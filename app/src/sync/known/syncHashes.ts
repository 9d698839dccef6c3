import { readText } from '../../storage/storedText';
import { SYNCED_STORAGE_KEYS, type SyncedStorageKey } from '../../storage/syncKeys';
import { DELETED_IDS_KEY } from '../../storage/tombstones';
import { BOARD_KEY, BOARD_RECOVERY_KEY } from '../../utils/boardSync';
import { isRecord } from '../../utils/isRecord';
import { letPageWork } from '../../utils/letPageWork';
import type { SyncedValues } from '../merge/buildMergePlan';
import { canonicalJson } from '../merge/canonicalJson';
import { TASK_LIST_SYNC_KEYS } from '../merge/taskListKeys';
import type { BoardDetails, ItemHashMap } from './wireRecords';

/** To hash a text with more characters takes longer than the page should have to wait. */
const LONG = 100_000;

/** Returns null if the browser has no digest. Then each pull asks for everything. */
export type HashText = (text: string) => Promise<string | null>;

export async function sha256Hex(
  text: string,
  { subtle }: Partial<Crypto> = globalThis.crypto ?? {},
): Promise<string | null> {
  if (!subtle) return null;
  if (text.length > LONG) await letPageWork();
  const digest = await subtle.digest('SHA-256', new TextEncoder().encode(text));
  // The browser may give the digest within the same task.
  if (text.length > LONG) await letPageWork();
  return Array.from(new Uint8Array(digest), (byte) => byte.toString(16).padStart(2, '0')).join('');
}

/** Takes the stored texts in the order of `SYNCED_STORAGE_KEYS`. */
export async function hashSyncedValues(
  texts: readonly (string | null)[],
  hashText = sha256Hex,
): Promise<Record<string, string> | null> {
  const entries = SYNCED_STORAGE_KEYS.map((key, index) => [key, texts[index] ?? null] as const);
  return hashAll(entries, hashText);
}

type ItemHashOptions = {
  previous?: ItemHashMap;
  /** Lists whose former hashes still hold. */
  unchangedKeys?: readonly SyncedStorageKey[];
};

export async function computeItemHashes(
  data: SyncedValues,
  { previous = {}, unchangedKeys = [] }: ItemHashOptions = {},
  hashText = sha256Hex,
): Promise<ItemHashMap> {
  const known = Object.entries(previous).filter(([name]) =>
    unchangedKeys.includes(name.startsWith(DELETED) ? DELETED_IDS_KEY : (name as SyncedStorageKey)),
  );
  const hashes: ItemHashMap = Object.fromEntries(known);
  for (const key of TASK_LIST_SYNC_KEYS) {
    if (key in hashes) continue;
    const tasks = listEntries(data[key]);
    const hashed = tasks?.every(([id]) => id && id !== '0') && (await hashAll(tasks, hashText));
    if (hashed) hashes[key] = hashed;
  }
  const deleted = unchangedKeys.includes(DELETED_IDS_KEY) ? {} : data[DELETED_IDS_KEY];
  for (const [key, ids] of Object.entries(isRecord(deleted) ? deleted : {})) {
    if (!isRecord(ids)) continue;
    const hashed = await hashAll(Object.entries(ids), hashText);
    if (hashed) hashes[`${DELETED}${key}`] = hashed;
  }
  return hashes;
}

/** The hashes of a list's tombstones are kept under this, followed by the list's key. */
export const DELETED = 'deleted:';

/** The ids of the records whose hashes differ, by the list in which they stand. */
export function diffItemHashes(
  current: ItemHashMap,
  previous: ItemHashMap = {},
): Record<string, string[]> {
  const names = new Set([...Object.keys(current), ...Object.keys(previous)]);
  const changed = [...names].map((name) => [name, diffHashes(current[name], previous[name])]);
  return Object.fromEntries(changed.filter(([, ids]) => ids?.length));
}

export function diffHashes(
  current: Readonly<Record<string, string>> = {},
  previous: Readonly<Record<string, string>> = {},
): string[] {
  const [now, before] = [current, previous].map((hashes) => new Map(Object.entries(hashes)));
  const ids = new Set([...(now?.keys() ?? []), ...(before?.keys() ?? [])]);
  return [...ids].filter((id) => now?.get(id) !== before?.get(id));
}

/** The stored texts that decide which cards exist: the cards, the copies of deleted ones, the tombstones. */
const readBoardSnapshot = (): string =>
  JSON.stringify([BOARD_KEY, BOARD_RECOVERY_KEY, DELETED_IDS_KEY].map((key) => readText(key)));

/** Null for a board whose cards cannot be told apart, and for one that changed meanwhile. */
export async function computeBoardDetails(
  snapshot?: string,
  hashText = sha256Hex,
): Promise<BoardDetails | null> {
  const text = snapshot ?? readBoardSnapshot();
  const [cards, recovery] = parseSnapshot(text).map(listEntries);
  if (!cards || !recovery || cards.some(([id]) => !id)) return null;
  const signature = await hashText(text);
  const items = await hashAll(cards, hashText, canonicalJson);
  const recoveryItems = await hashAll(recovery, hashText, canonicalJson);
  const isCurrent = snapshot !== undefined || text === readBoardSnapshot();
  if (!signature || !items || !recoveryItems || !isCurrent) return null;
  return { signature, items, order: cards.map(([id]) => id), recoveryItems };
}

function parseSnapshot(snapshot: string): unknown[] {
  try {
    const [board, recovery] = JSON.parse(snapshot);
    return [board, recovery].map((text) => JSON.parse(text ?? '[]'));
  } catch {
    return [];
  }
}

type Entries = readonly (readonly [id: string, value: unknown])[];

/** Null for a list whose records cannot be told apart by their ids. */
export function listEntries(list: unknown): Entries | null {
  if (!Array.isArray(list)) return null;
  const ids = new Set(list.map((record) => (isRecord(record) ? record.id : null)));
  const names = new Set([...ids].map(String));
  if (ids.has(null) || ids.has(undefined) || names.size < list.length) return null;
  return list.map((record) => [String(record.id), record]);
}

/** How many characters are hashed before the page gets a pause. */
const PIECE = 500_000;
/** What each text costs besides its characters, counted in characters too. */
const TEXT_COST = 1000;

async function hashAll(
  entries: Entries,
  hashText: HashText,
  toText: (value: unknown) => string = JSON.stringify,
): Promise<Record<string, string> | null> {
  const hashing: Promise<readonly [id: string, hash: string | null]>[] = [];
  let cost = 0;
  for (const [id, value] of entries) {
    const text = toText(value);
    hashing.push(hashText(text).then((hash) => [id, hash]));
    cost += text.length + TEXT_COST;
    if (cost > PIECE) {
      await letPageWork();
      cost = 0;
    }
  }
  const hashes = await Promise.all(hashing);
  return hashes.every((named): named is [string, string] => named[1] !== null)
    ? Object.fromEntries(hashes)
    : null;
}
