import { toStoredEntry } from '../../records/read/readList';
import {
  BOARD_KEY,
  BOARD_RECOVERY_KEY,
  isBoardItemDeleted,
  mergeBoardItem,
  type StampedItem,
} from '../../utils/boardSync';
import { canonicalJson, isSameValue } from './canonicalJson';
import { sortItems } from './itemPlaces';
import { toTime } from './toTime';

type Time = number | string | null;

/** What a merge needs to know of a record; all its other fields are the record's own. */
export type SyncedItem = Partial<StampedItem> & {
  order?: number;
  orderUpdatedAt?: Time;
  archivedAt?: Time;
  cancelledAt?: Time;
  subtasks?: readonly SyncedItem[];
};

type MergeOptions<Item> = {
  key: string;
  /** Gets each card that leaves the board because it was deleted. */
  onDeleted?: (card: Item) => void;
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
  bucket: Readonly<Record<string, string>> = {},
  { key, onDeleted, preferOrderFromLatest = false }: MergeOptions<Item>,
): Item[] {
  const isBoard = key === BOARD_KEY || key === BOARD_RECOVERY_KEY;
  const merge = (ours: Item, theirs: Item) =>
    isBoard ? mergeCard(ours, theirs) : mergeItem(ours, theirs, preferOrderFromLatest);

  const merged = new Map<unknown, Item>();
  for (const list of [local, remote]) {
    for (const item of list) {
      const id = isBoard ? String(item.id) : (item.id ?? nameByContent(item));
      const known = merged.get(id);
      merged.set(id, known ? merge(known, item) : isBoard ? mergeCard(item, item) : item);
    }
  }

  const tombstones = new Map(Object.entries(bucket));
  const kept = [...merged.values()].filter((item) => {
    const deletedAt = tombstones.size && tombstones.get(String(item.id));
    if (!deletedAt) return true;
    if (key === BOARD_RECOVERY_KEY) return false;
    if (key !== BOARD_KEY) return toTime(item.updatedAt) > toTime(deletedAt);
    const isDeleted = isBoardItemDeleted(item as StampedItem, deletedAt);
    if (isDeleted) onDeleted?.(item);
    return !isDeleted;
  });
  return sortItems(key, key === 'nefo-tasks' ? dropDemotedTasks(kept) : kept);
}

/**
 * The steps of the task that won, each as it was last changed in either task: one may have been ticked
 * off while the task was renamed elsewhere.
 */
export function mergeSubtasks<Item extends SyncedItem>(
  local: SyncedItem,
  remote: SyncedItem,
  base: Item,
): Item {
  if (!Array.isArray(base.subtasks) || !base.subtasks.length) return base;
  const ours = stepsById(local);
  const theirs = stepsById(remote);
  const subtasks = base.subtasks.map((step: SyncedItem) => {
    const our = ours.get(step.id);
    const their = theirs.get(step.id);
    return our && their ? withFields(mergeItem(our, their, true), pickPlace(step)) : step;
  });
  return withFields<SyncedItem>(base, { subtasks }) as Item;
}

/** Records of older versions may have no id, and are known by what they say. */
const nameByContent = (item: SyncedItem) => canonicalJson({ ...item, ...UNPLACED });

function stepsById({ subtasks }: SyncedItem): Map<unknown, SyncedItem> {
  return new Map(Array.isArray(subtasks) ? subtasks.map((step) => [step.id, step]) : []);
}

function mergeItem<Item extends SyncedItem>(ours: Item, theirs: Item, hasOwnPlace: boolean): Item {
  if (ours === theirs) return ours;
  if (isSameValue(ours, theirs)) return pickStored(ours, theirs);
  const apart = hasOwnPlace ? { ...UNPLACED, ...UNDATED } : UNDATED;
  const winner = compareItems(theirs, ours, apart) > 0 ? theirs : ours;
  const placed = hasOwnPlace && comparePlaces(theirs, ours) > 0 ? theirs : ours;
  return mergeSubtasks(
    ours,
    theirs,
    withFields(winner, {
      ...(hasOwnPlace && pickPlace(placed)),
      ...pickCreation(ours, theirs),
    } as Partial<Item>),
  );
}

/** Two damaged records may read the same, and every device has to store the same one. */
function pickStored<Item>(ours: Item, theirs: Item): Item {
  const [our, their] = [toStoredEntry(ours), toStoredEntry(theirs)];
  if (our === ours && their === theirs) return ours;
  return compareTexts(canonicalJson(their), canonicalJson(our)) > 0 ? theirs : ours;
}

function mergeCard<Item extends SyncedItem>(ours: Item, theirs: Item): Item {
  if (ours === theirs && ours._boardSync && ours.thoughts) return ours;
  const other = isSameValue(ours, theirs) ? ours : theirs;
  const merged = mergeBoardItem(ours as StampedItem, other as StampedItem) as Item;
  return withFields(merged, pickCreation(ours, theirs) as Partial<Item>);
}

const UNDATED = { createdAt: undefined };
const UNPLACED = { order: undefined, orderUpdatedAt: undefined };

/** Of two changes of one moment, every device takes the longer text, which has more to lose. */
function compareItems(left: SyncedItem, right: SyncedItem, apart: Partial<SyncedItem>): number {
  const order = toTime(left.updatedAt) - toTime(right.updatedAt);
  if (order) return order;
  const [ours = [], theirs = []] = [left, right].map((item) => {
    const steps = Array.isArray(item.subtasks) ? item.subtasks : undefined;
    // The steps are merged by themselves, so only which ones there are counts here, and then where.
    return [
      canonicalJson({ ...item, ...apart, subtasks: steps?.map(({ id }) => id) }),
      canonicalJson(steps?.map(({ order, orderUpdatedAt }) => [orderUpdatedAt, order]) ?? null),
    ];
  });
  return (
    compareTexts(ours[0] ?? '', theirs[0] ?? '') || compareTexts(ours[1] ?? '', theirs[1] ?? '')
  );
}

export function compareTexts(left: string, right: string): number {
  return left.length - right.length || Number(left > right) - Number(left < right);
}

function comparePlaces(left: SyncedItem, right: SyncedItem): number {
  const order = toTime(left.orderUpdatedAt) - toTime(right.orderUpdatedAt);
  return order || (left.order ?? 0) - (right.order ?? 0);
}

const pickPlace = ({ order, orderUpdatedAt }: SyncedItem) => ({ order, orderUpdatedAt });

/** An import, or a copy on its way through another list, may have dated the record anew. */
function pickCreation(left: SyncedItem, right: SyncedItem): Partial<SyncedItem> {
  if (left.createdAt === right.createdAt) return {};
  const [earliest] = [left.createdAt, right.createdAt]
    .filter(toTime)
    .sort((one, other) => toTime(one) - toTime(other) || (String(one) < String(other) ? -1 : 1));
  return earliest ? { createdAt: earliest } : {};
}

/** The same record when it holds these values already. */
function withFields<Item extends object>(item: Item, fields: Partial<Item>): Item {
  const changed = Object.entries(fields).filter(
    ([name, value]) => !isSameValue(item[name as keyof Item], value),
  );
  return changed.length ? { ...item, ...Object.fromEntries(changed) } : item;
}

/** A task that became another one's step has left the list, unless it was changed there since. */
function dropDemotedTasks<Item extends SyncedItem>(tasks: Item[]): Item[] {
  const steps = new Map<unknown, number>();
  for (const { subtasks } of tasks) {
    if (!Array.isArray(subtasks)) continue;
    for (const { id, updatedAt } of subtasks) {
      steps.set(id, Math.max(toTime(updatedAt), steps.get(id) ?? 0));
    }
  }
  return tasks.filter(({ id, updatedAt }) => {
    const demotedAt = steps.get(id);
    return demotedAt === undefined || toTime(updatedAt) > demotedAt;
  });
}
