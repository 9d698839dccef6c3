import type { EditTimes } from '../../records/editTimes';
import { findKeysMergedAs } from '../../storage/syncKeys';
import {
  BOARD_KEY,
  BOARD_RECOVERY_KEY,
  isBoardItemDeleted,
  mergeBoardItem,
  type StampedItem,
} from '../../utils/boardSync';
import { toTime } from '../../utils/toTime';
import { canonicalJson, isSameValue } from './canonicalJson';
import { sortItems } from './itemPlaces';
import { mergeParts, mergeRecord, pickCreation, UNPLACED, withFields } from './mergeRecord';

type Time = number | string | null;

/** What a merge needs to know of a record; all its other fields are the record's own. */
export type SyncedItem = Partial<StampedItem> & {
  order?: number;
  orderUpdatedAt?: Time;
  archivedAt?: Time;
  cancelledAt?: Time;
  subtasks?: readonly SyncedItem[];
  _edits?: EditTimes;
};

type MergeOptions<Item> = {
  key: string;
  /** Gets each record, and each step of a task, that goes because it was deleted. */
  onDeleted?: (item: Item) => void;
  /** A record's place has a time of its own, so that an edit elsewhere does not undo its move. */
  preferOrderFromLatest?: boolean;
};

/**
 * Every record that either side has and nobody deleted since its last change, each in its latest
 * version. Records, and their order too, depend on the records alone, so every device gets the same.
 */
export function mergeSyncedItems<Item extends SyncedItem>(
  local: readonly Item[],
  remote: readonly Item[],
  deletions: Readonly<Record<string, string>> = {},
  { key, onDeleted, preferOrderFromLatest = false }: MergeOptions<Item>,
): Item[] {
  const isBoard = key === BOARD_KEY || key === BOARD_RECOVERY_KEY;
  const options = {
    hasOwnPlace: preferOrderFromLatest,
    isByField: MERGED_BY_FIELD.includes(key),
    onDeleted: onDeleted as (step: SyncedItem) => void,
  };
  const merge = (ours: Item, theirs: Item) =>
    isBoard ? mergeCard(ours, theirs) : mergeRecord(ours, theirs, options);

  const merged = new Map<unknown, Item>();
  for (const list of [local, remote]) {
    for (const item of list) {
      const id = isBoard ? String(item.id) : (item.id ?? nameByContent(item));
      const known = merged.get(id);
      merged.set(id, known ? merge(known, item) : isBoard ? mergeCard(item, item) : item);
    }
  }

  const tombstones = new Map(Object.entries(deletions));
  const kept = [...merged.values()].filter((item) => {
    const deletedAt = tombstones.size && tombstones.get(String(item.id));
    if (!deletedAt) return true;
    if (key === BOARD_RECOVERY_KEY) return false;
    const isDeleted =
      key === BOARD_KEY
        ? isBoardItemDeleted(item as StampedItem, deletedAt)
        : toTime(item.updatedAt) <= toTime(deletedAt);
    if (isDeleted) onDeleted?.(item);
    return !isDeleted;
  });
  return sortItems(key, kept);
}

const MERGED_BY_FIELD: readonly string[] = findKeysMergedAs('fields');

/** Returns `base`, which is one of the two versions, with the merged steps of both. */
export function mergeSubtasks<Item extends SyncedItem>(
  local: SyncedItem,
  remote: SyncedItem,
  base: Item,
): Item {
  if (!Array.isArray(base.subtasks)) return base;
  const subtasks = mergeParts('subtasks', local, remote);
  return withFields<SyncedItem>(base, { subtasks }) as Item;
}

/** Records of older versions may have no id, and are known by what they say. */
const nameByContent = (item: SyncedItem) => canonicalJson({ ...item, ...UNPLACED });

function mergeCard<Item extends SyncedItem>(ours: Item, theirs: Item): Item {
  if (ours === theirs && ours._boardSync && ours.thoughts) return ours;
  const other = isSameValue(ours, theirs) ? ours : theirs;
  const merged = mergeBoardItem(ours as StampedItem, other as StampedItem) as Item;
  return withFields(merged, pickCreation(ours, theirs) as Partial<Item>);
}
