import { getUnreadable, keepUnreadable } from '../../records/read/readList';
import { readStored } from '../../records/read/readStored';
import { stringifyEntry } from '../../records/stringifyList';
import { createFinder } from '../../records/task/followStamps';
import type { Task } from '../../records/task/task';
import { SYNCED_KEYS, type SyncedStorageKey } from '../../storage/syncKeys';
import { DELETED_IDS_KEY, type TombstoneMap } from '../../storage/tombstones';
import {
  BOARD_KEY,
  BOARD_RECOVERY_KEY,
  mergeBoardItems,
  type StampedItem,
} from '../../utils/boardSync';
import { isRecord } from '../../utils/isRecord';
import { flattenTasks } from '../../utils/taskIdentity';
import { canonicalJson, compareTexts } from './canonicalJson';
import { withPlaces } from './itemPlaces';
import { mergeSyncedItems, type SyncedItem } from './mergeSyncedItems';
import { readLists } from './readLists';
import { getHomeTime, settleMoves } from './settleMoves';
import { ITEM_MERGED_SYNC_KEYS, UNION_MERGED_SYNC_KEYS } from './syncKeyLists';
import { TASK_LIST_SYNC_KEYS } from './taskListKeys';

/** Parsed values by their storage keys. */
export type SyncedValues = { readonly [Key in SyncedStorageKey]?: unknown };
/** When each key was last changed on a device, in milliseconds. */
export type SyncMeta = { readonly [Key in SyncedStorageKey]?: number };
export type MergePlanEntry = {
  key: SyncedStorageKey;
  merged: readonly unknown[];
  /** When each task left this list because it had been moved elsewhere, by the tasks' ids. */
  left?: Record<string, string>;
};

/**
 * Merges all lists of two devices and answers what each becomes. Where a key comes twice, its last
 * entry counts.
 */
export function buildMergePlan(
  local: SyncedValues,
  remote: SyncedValues,
  tombstones: TombstoneMap,
  localMeta: SyncMeta = {},
  remoteMeta: SyncMeta = {},
  /** Whether `remote` holds only what has changed in the cloud since the last download. */
  partial = false,
): MergePlanEntry[] {
  const plan: MergePlanEntry[] = [];
  const deletedCards: SyncedItem[] = [];
  const deletedTasks: SyncedItem[] = [];
  const isSent = (...keys: SyncedStorageKey[]) =>
    !partial || keys.some((key) => tellsOf(remote, key));
  const add = (
    key: SyncedStorageKey,
    sides: readonly (readonly unknown[])[],
    merged: unknown[],
  ) => {
    if (sides.some((side) => side.length || getUnreadable(side).length)) {
      plan.push({ key, merged: withUnreadable(key, sides, merged) });
    }
  };

  const recovery = readLists<SyncedItem>(
    BOARD_RECOVERY_KEY,
    local[BOARD_RECOVERY_KEY],
    remote[BOARD_RECOVERY_KEY],
  );
  for (const key of ITEM_MERGED_SYNC_KEYS) {
    const isBoard = key === BOARD_KEY;
    if (key === BOARD_RECOVERY_KEY || isSet(key)) continue;
    if (!isSent(key, ...(isBoard ? ([BOARD_RECOVERY_KEY] as const) : []))) continue;
    const lists = readLists<SyncedItem>(key, local[key], remote[key]);
    if (!lists.some((list) => list.some(isRecord))) {
      add(key, lists, [...pickLater(...lists, localMeta[key], remoteMeta[key])]);
      continue;
    }
    const [ours = [], theirs = []] = lists.map((list, side) => {
      if (isBoard) return withRecovery(list, recovery[side]);
      // Records without an `order` get one between their neighbours, and a partial download lacks
      // those.
      return partial && side ? list : withPlaces(key, list);
    });
    const deleted = isBoard ? deletedCards : isTaskList(key) ? deletedTasks : undefined;
    const merged = mergeSyncedItems(ours, theirs, getBucket(tombstones, key), {
      key,
      onDeleted: (item) => deleted?.push(item),
      preferOrderFromLatest: key === 'nefo-tasks',
    });
    add(key, lists, merged);
  }
  plan.push(...settleLists(plan, local, deletedTasks as Task[]));

  if (isSent(BOARD_KEY, BOARD_RECOVERY_KEY)) {
    const bucket = getBucket(tombstones, BOARD_RECOVERY_KEY);
    const options = { key: BOARD_RECOVERY_KEY };
    const known = mergeSyncedItems(...recovery, bucket, options);
    const merged = mergeSyncedItems(known, deletedCards, bucket, options);
    add(BOARD_RECOVERY_KEY, [...recovery, merged], merged);
  }

  for (const key of UNION_MERGED_SYNC_KEYS) {
    if (!isSent(key)) continue;
    const [ours, theirs] = readLists<string>(key, local[key], remote[key]);
    // Chosen tags are taken from the device that changed them last. If both lists were joined, a tag
    // that the user has taken back would return.
    const isChoice = SYNCED_KEYS[key].merge === 'choiceOrUnion';
    const order = isChoice ? (remoteMeta[key] ?? 0) - (localMeta[key] ?? 0) : 0;
    const chosen = order ? (order > 0 ? theirs : ours) : [...theirs, ...ours];
    add(key, [ours, theirs], [...new Set(chosen)].sort());
  }
  return plan;
}

/**
 * Each list of tasks is merged by itself, so a task that was moved may then stand in two of them.
 * Answers the lists that have to differ from the plan, so that each task stands only where it was moved
 * last.
 */
function settleLists(
  plan: readonly MergePlanEntry[],
  local: SyncedValues,
  deleted: readonly Task[],
): MergePlanEntry[] {
  const planned = TASK_LIST_SYNC_KEYS.map((key) => plan.find((entry) => entry.key === key)?.merged);
  if (!planned.some(Boolean)) return [];
  const lists = TASK_LIST_SYNC_KEYS.map(
    (key, index) => (planned[index] ?? readStored(key, local[key] ?? [], [])) as readonly Task[],
  );
  const settled = settleMoves(lists, deleted);
  const findMoved = createFinder(() => flattenTasks(settled.flat()));
  return TASK_LIST_SYNC_KEYS.flatMap((key, index) => {
    const [list = [], merged = []] = [lists[index], settled[index]];
    if (merged === list) return [];
    const kept = new Set(merged.map(({ id }) => id));
    const left = list
      .filter(({ id }) => !kept.has(id))
      .map((task) => [task.id, new Date(getHomeTime(findMoved(task) ?? task)).toISOString()]);
    return { key, merged: keepUnreadable(list, merged), left: Object.fromEntries(left) };
  });
}

/**
 * Whether the cloud has sent changes of this list, or marks of records that were deleted from it. The
 * marks may come alone, if the other device closed before it could change the list.
 */
export const tellsOf = (remote: SyncedValues, key: SyncedStorageKey): boolean =>
  key in remote || key in Object(remote[DELETED_IDS_KEY]);

const isTaskList = (key: SyncedStorageKey) => TASK_LIST_SYNC_KEYS.some((one) => one === key);

const isSet = (key: SyncedStorageKey) => UNION_MERGED_SYNC_KEYS.some((one) => one === key);

const getBucket = (tombstones: TombstoneMap, key: string) =>
  Object.hasOwn(tombstones, key) ? tombstones[key] : undefined;

/**
 * Adds the deleted cards to those on the board. If a card was restored on another device, its latest
 * version may still stand among the deleted ones here. The marks of deletion decide later on which of
 * them stay on the board.
 */
function withRecovery(
  cards: readonly SyncedItem[],
  recovery: readonly SyncedItem[] = [],
): readonly SyncedItem[] {
  return recovery.length
    ? (mergeBoardItems(cards as StampedItem[], recovery as StampedItem[]) as SyncedItem[])
    : cards;
}

/**
 * Picks one of two lists of texts, such as recent searches. The texts have no times of their own, so
 * the list that was changed last stays as a whole.
 */
function pickLater<Entry>(
  ours: readonly Entry[],
  theirs: readonly Entry[],
  ourTime = 0,
  theirTime = 0,
): readonly Entry[] {
  const order =
    theirTime - ourTime ||
    theirs.length - ours.length ||
    compareTexts(canonicalJson(theirs), canonicalJson(ours));
  return order > 0 ? theirs : ours;
}

/**
 * Adds the entries of either list that can't be read, for example because a newer version of Tavrin
 * wrote them. They stay stored, on all devices.
 */
function withUnreadable(
  key: SyncedStorageKey,
  sides: readonly (readonly unknown[])[],
  merged: unknown[],
): readonly unknown[] {
  const unreadable = sides.flatMap(getUnreadable);
  if (!unreadable.length) return merged;
  const byText = new Map(unreadable.map((entry) => [stringifyEntry(entry), entry]));
  const entries = [...byText].sort(([a], [b]) => (a < b ? -1 : 1)).map(([, entry]) => entry);
  return keepUnreadable(readStored(key, entries, []), merged);
}
