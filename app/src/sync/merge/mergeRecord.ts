import {
  isFieldApart,
  PART_LISTS,
  readEdits,
  toFieldName,
  withEditTimes,
} from '../../records/editTimes';
import { toStoredEntry } from '../../records/read/readList';
import { toTime } from '../../utils/toTime';
import { canonicalJson, compareTexts, isSameValue } from './canonicalJson';
import type { SyncedItem } from './mergeSyncedItems';

type MergeOptions = {
  /**
   * Whether a record's place is merged by a time of its own, `orderUpdatedAt`. Otherwise, an edit on
   * one device would undo a drag on another one.
   */
  hasOwnPlace?: boolean;
  /** Merges field by field. Otherwise, the version that was changed last stays as a whole. */
  isByField?: boolean;
  /**
   * Gets each step that one version still has, but the other one has deleted or moved to another place.
   * The record at that place may lack edits that were made here.
   */
  onDeleted?: (step: SyncedItem) => void;
};

/**
 * Merges two versions of one record. It doesn't matter which of them is `ours`, so that each of the two
 * devices gets the same result.
 */
export function mergeRecord<Item extends SyncedItem>(
  ours: Item,
  theirs: Item,
  options: MergeOptions = {},
): Item {
  const { hasOwnPlace, isByField } = options;
  if (ours === theirs) return ours;
  if (isSameValue(ours, theirs)) return pickStored(ours, theirs);
  const apart = hasOwnPlace ? { ...UNPLACED, ...UNDATED } : UNDATED;
  const isTheirs = compareItems(theirs, ours, apart) > 0;
  const [later, earlier] = isTheirs ? [theirs, ours] : [ours, theirs];
  const placed = hasOwnPlace && comparePlaces(theirs, ours) > 0 ? theirs : ours;
  return withFields(isByField ? mergeFields(later, earlier, options) : later, {
    ...(hasOwnPlace && pickPlace(placed)),
    ...pickCreation(ours, theirs),
  } as Partial<Item>);
}

/**
 * Takes each field from the version in which it was changed last. If the result is neither of the two,
 * it is dated later than both. Devices with an older version of Tavrin compare only `updatedAt`, and
 * would not take it otherwise.
 */
function mergeFields<Item extends SyncedItem>(
  later: Item,
  earlier: Item,
  options: MergeOptions,
): Item {
  const [edits, formerEdits] = [readEdits(later), readEdits(earlier)];
  const taken: Record<string, unknown> = {};
  for (const name of new Set([...Object.keys(later), ...Object.keys(earlier)])) {
    if (isFieldApart(name)) continue;
    const [value, former] = [later, earlier].map((record) => record[name as keyof Item]);
    if (PART_LISTS.includes(name)) {
      const parts = mergeParts(name, later, earlier, options);
      if (!isSameValue(parts, toList(value))) taken[name] = parts;
    } else {
      const field = toFieldName(name);
      const order = formerEdits.timeOf(field) - edits.timeOf(field);
      const isLonger = () => compareTexts(describe(earlier, field), describe(later, field)) > 0;
      // If both devices changed a field in the same moment, the longer text wins, whichever device merges.
      if (order > 0 || (!order && !isSameValue(value, former) && isLonger())) taken[name] = former;
    }
  }
  // The notes also name steps that were deleted. Even if both versions lack a step, the earlier one may
  // know a later time of its deletion.
  const names = new Set([...edits.fields.keys(), ...formerEdits.fields.keys()]);
  const isNewer = [...names].some((name) => formerEdits.timeOf(name) > edits.timeOf(name));
  if (!isNewer && !Object.keys(taken).length) return later;

  const times = [...names].map(
    (name) => [name, Math.max(edits.timeOf(name), formerEdits.timeOf(name))] as const,
  );
  const merged = { ...later, ...taken, updatedAt: followAll([later, earlier]) };
  const rest = Math.max(edits.rest, formerEdits.rest);
  const lists = Math.max(edits.lists, formerEdits.lists);
  return withEditTimes(merged, rest, new Map(times), lists);
}

/** All that says the same as a field. */
function describe(record: SyncedItem, field: string): string {
  const members = Object.entries(record).filter(([name]) => toFieldName(name) === field);
  return canonicalJson(Object.fromEntries(members));
}

/** The `updatedAt` of a record that is made of several others: just after the latest of theirs. */
export function followAll(records: readonly SyncedItem[]): string {
  const latest = Math.max(...records.map(({ updatedAt }) => toTime(updatedAt)));
  return new Date(Math.min(latest + 1, LAST_DATE)).toISOString();
}

/**
 * Merges the parts of two versions of a record: the steps of a task, or the blocks and actions of an
 * energy menu. A part that only one version has stays, unless the other one deleted it after its last
 * change.
 */
export function mergeParts(
  name: string,
  later: SyncedItem,
  earlier: SyncedItem,
  options: MergeOptions = {},
): readonly SyncedItem[] {
  const [ours, theirs] = [readSide(name, later), readSide(name, earlier)];
  // The parts keep the order of the version in which one of them was moved last.
  const isTheirOrder = theirs.edits.timeOf(name) > ours.edits.timeOf(name);
  const [first, second] = isTheirOrder ? [theirs, ours] : [ours, theirs];

  const merged = first.parts.flatMap(({ id }) => pick(id) ?? []);
  let place = 0;
  for (const { id } of second.parts) {
    const found = merged.findIndex((part) => part.id === id);
    const added = found < 0 && !first.byId.has(id) && pick(id);
    if (added) merged.splice(place++, 0, added);
    else if (found >= 0) place = found + 1;
  }
  const isWhole =
    merged.length === first.parts.length &&
    merged.every(({ id }, index) => id === first.parts[index]?.id);
  return merged.map((part, index) => {
    const known = first.parts[index];
    if (isWhole && known) return withFields(part, pickPlace(known));
    return part.order === undefined ? part : withFields(part, { order: index });
  });

  function pick(id: SyncedItem['id']): SyncedItem | undefined {
    const [our, their] = [ours.byId.get(id), theirs.byId.get(id)];
    if (our && their && (our.updatedAt || their.updatedAt)) {
      return mergeRecord(our, their, { ...options, hasOwnPlace: true });
    }
    const isTheirs = timeOf(theirs, id) > timeOf(ours, id);
    const [picked, other] = isTheirs ? [their, our] : [our, their];
    if (!picked && other) options.onDeleted?.(other);
    return picked;
  }

  /**
   * When a part was changed or deleted. The record around it notes this for parts that are gone, and
   * for those that have no `updatedAt`.
   */
  function timeOf({ byId, edits }: Side, id: SyncedItem['id']): number {
    return toTime(byId.get(id)?.updatedAt) || edits.timeOf(`${name} ${id}`);
  }
}

type Side = ReturnType<typeof readSide>;

function readSide(name: string, record: SyncedItem) {
  const parts = toList((record as Readonly<Record<string, unknown>>)[name]);
  return { parts, byId: new Map(parts.map((part) => [part.id, part])), edits: readEdits(record) };
}

const LAST_DATE = 8.64e15;

const toList = (value: unknown): readonly SyncedItem[] => (Array.isArray(value) ? value : []);

/**
 * Picks one of two records that are equal once they are read. They may still be stored differently, if
 * one of them is damaged, and all devices have to store the same one.
 */
function pickStored<Item>(ours: Item, theirs: Item): Item {
  const [our, their] = [toStoredEntry(ours), toStoredEntry(theirs)];
  if (our === ours && their === theirs) return ours;
  return compareTexts(canonicalJson(their), canonicalJson(our)) > 0 ? theirs : ours;
}

const UNDATED = { createdAt: undefined };
export const UNPLACED = { order: undefined, orderUpdatedAt: undefined };

/**
 * Sorts versions by the time of their last change. If that is the same, the one with the longer text
 * counts as later, because more would be lost with it.
 */
function compareItems(left: SyncedItem, right: SyncedItem, apart: Partial<SyncedItem>): number {
  const order = toTime(left.updatedAt) - toTime(right.updatedAt);
  if (order) return order;
  const [ours = [], theirs = []] = [left, right].map((item) => {
    const steps = Array.isArray(item.subtasks) ? item.subtasks : undefined;
    // Steps are merged one by one later on, so their contents count last. What counts first is which
    // steps there are and, if these are the same, where they stand.
    return [
      canonicalJson({ ...item, ...apart, subtasks: steps?.map(({ id }) => id) }),
      canonicalJson(steps?.map(({ order, orderUpdatedAt }) => [orderUpdatedAt, order]) ?? null),
      canonicalJson(steps ?? null),
    ];
  });
  return ours.reduce((found, text, index) => found || compareTexts(text, theirs[index] ?? ''), 0);
}

function comparePlaces(left: SyncedItem, right: SyncedItem): number {
  const order = toTime(left.orderUpdatedAt) - toTime(right.orderUpdatedAt);
  return order || (left.order ?? 0) - (right.order ?? 0);
}

const pickPlace = ({ order, orderUpdatedAt }: SyncedItem) => ({ order, orderUpdatedAt });

/**
 * The earlier of two creation times. A record is created only once, but an import or a move through
 * another list may have given it a later time.
 */
export function pickCreation(left: SyncedItem, right: SyncedItem): Partial<SyncedItem> {
  if (left.createdAt === right.createdAt) return {};
  const [earliest] = [left.createdAt, right.createdAt]
    .filter(toTime)
    .sort((one, other) => toTime(one) - toTime(other) || (String(one) < String(other) ? -1 : 1));
  return earliest ? { createdAt: earliest } : {};
}

/** Sets fields of a record. If it has these values already, the very same object is returned. */
export function withFields<Item extends object>(item: Item, fields: Partial<Item>): Item {
  const changed = Object.entries(fields).filter(
    ([name, value]) => !isSameValue(item[name as keyof Item], value),
  );
  return changed.length ? { ...item, ...Object.fromEntries(changed) } : item;
}
