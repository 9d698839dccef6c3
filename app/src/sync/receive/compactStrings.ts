import { SYNCED_KEYS, SYNCED_STORAGE_KEYS } from '../../storage/syncKeys';
import { BOARD_KEY } from '../../utils/boardSync';
import { isRecord } from '../../utils/isRecord';
import type { HashText } from '../known/syncHashes';
import type { SyncedValues } from '../merge/buildMergePlan';
import { createRefusal } from './createRefusal';

/** The lists whose long texts, such as pictures within cards, are not downloaded again if this device has them. */
export const COMPACT_SYNC_KEYS = [
  BOARD_KEY,
  ...SYNCED_STORAGE_KEYS.filter((key) => SYNCED_KEYS[key].isLong && key !== BOARD_KEY),
] as const;

const COMPACT_STRING_FIELDS = ['content', 'text', 'note', 'description'];
const LONG_BYTES = 256;
const MAX_STRINGS = 1024;

/** Long texts by their hashes. */
export type KnownStrings = Record<string, string>;

/** Collects the longest texts that this device has. There are none if the browser can't hash them. */
export async function collectKnownStrings(
  data: SyncedValues,
  hashText: HashText,
): Promise<KnownStrings> {
  const texts = COMPACT_SYNC_KEYS.flatMap((key) => toRecords(data[key])).flatMap((item) => [
    ...COMPACT_STRING_FIELDS.map((field) => item[field]),
    ...toRecords(item.thoughts).map((thought) => thought.content),
  ]);
  const longest = [...new Set(texts)]
    .filter(isLongText)
    .sort((left, right) => right.length - left.length)
    .slice(0, MAX_STRINGS);
  const named = longest.map(async (text) => [await hashText(text), text] as const);
  return Object.fromEntries((await Promise.all(named)).filter(([hash]) => hash));
}

const toRecords = (list: unknown) => (Array.isArray(list) ? list.filter(isRecord) : []);

/** The limit is in bytes. Each place of a text takes three at most, so short texts need not be encoded. */
const isLongText = (text: unknown): text is string =>
  typeof text === 'string' &&
  text.length * 3 >= LONG_BYTES &&
  (text.length >= LONG_BYTES || new TextEncoder().encode(text).length >= LONG_BYTES);

/** Puts the texts that were not downloaded, because this device has them, back into the records. */
export async function restoreStrings(
  data: unknown,
  refs: unknown,
  known: KnownStrings,
  hashText: HashText,
) {
  const intact = new Set<string>();
  for (const ref of Array.isArray(refs) ? refs : [refs]) {
    const [target, field, hash] = findTarget(data, ref) ?? [];
    const text = hash && Object.hasOwn(known, hash) ? known[hash] : undefined;
    if (!target || !field || !hash || text === undefined || Object.hasOwn(target, field)) {
      throw createRefusal('invalid_sync_reference');
    }
    if (!intact.has(hash) && ((await hashText(text)) ?? hash) !== hash) {
      throw createRefusal('invalid_sync_reference');
    }
    intact.add(hash);
    target[field] = text;
  }
}

function findTarget(data: unknown, ref: unknown) {
  if (!isRecord(data) || !Array.isArray(ref)) return null;
  const [key, index, field, hash, thought, thoughtField] = ref;
  if (!COMPACT_SYNC_KEYS.some((one) => one === key)) return null;
  const item = getRecord(data[key], index);
  const isOfItem = ref.length === 4 && COMPACT_STRING_FIELDS.includes(field);
  const isOfThought = ref.length === 6 && field === 'thoughts' && thoughtField === 'content';
  const target = isOfItem ? item : isOfThought ? getRecord(item?.thoughts, thought) : null;
  return target && ([target, isOfItem ? field : thoughtField, String(hash)] as const);
}

function getRecord(list: unknown, index: unknown) {
  const entry = Array.isArray(list) && Number.isSafeInteger(index) ? list[Number(index)] : null;
  return isRecord(entry) ? entry : null;
}
