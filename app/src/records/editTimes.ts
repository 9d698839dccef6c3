import { toTime } from '../utils/toTime';

/** What a record itself says about when it was changed, so that a merge can keep two devices' edits. */
export type EditTimes = {
  /** The record's `updatedAt`. If it has another one, somebody wrote it who keeps no such times. */
  at: number;
  /** When all fields were changed last that are not named below. */
  rest: number;
  /** Steps that the record lacks were deleted by then. It stands here only if it is earlier than `rest`. */
  lists?: number;
  /** A record of a list within this one goes by the names of both, as `subtasks 17`. */
  fields?: Readonly<Record<string, number>>;
};

export type DatedRecord = { updatedAt?: unknown; _edits?: EditTimes };

/** The lists of a record whose entries are merged one by one. */
export const PART_LISTS: readonly string[] = ['subtasks', 'items', 'categories'];

/** Fields that say the same thing are changed together. */
export const toFieldName = (member: string): string => SAME_FIELD.get(member) ?? member;

/** The name of the field that dates moves: the list or the task in which a task stands. */
export const HOME = 'home';

const SAME_FIELD = new Map([
  ['completedAt', 'done'],
  ['archivedAt', HOME],
  ['cancelledAt', HOME],
  ['cancelledFrom', HOME],
]);

/** Whether a field has a merge rule of its own, and so no time here. */
export const isFieldApart = (member: string): boolean => APART.includes(member);

const APART = ['id', 'createdAt', 'updatedAt', 'order', 'orderUpdatedAt', '_edits'];

/** Whoever has not synced for so long may lose an edit to another device's of the same record. */
const KEPT_MS = 60 * 24 * 3_600_000;

/** For `JSON.stringify`, where a text is compared, or goes to somebody who merges nothing. */
export const skipEdits = (name: string, value: unknown): unknown =>
  name === '_edits' ? undefined : value;

/** Answers when a field was changed last. */
export function readEdits({ updatedAt, _edits }: DatedRecord) {
  const at = toTime(updatedAt);
  const times: Partial<EditTimes> = _edits?.at === at ? _edits : { rest: at };
  const fields = new Map(
    Object.entries(times.fields ?? {}).map(([name, time]) => [name, readTime(time)]),
  );
  const rest = readTime(times.rest);
  const lists = Math.min(rest, readTime(times.lists ?? rest));
  const timeOf = (name: string): number => fields.get(name) ?? (isStep(name) ? lists : rest);
  return { rest, lists, fields, timeOf };
}

const isStep = (name: string) => name.startsWith('subtasks ');

/** A damaged note must not keep its record from being merged: no date is later than this one. */
const readTime = (time: unknown) => Math.min(toTime(time), 8.64e15);

export const hasEdits = (before: object, item: object): boolean =>
  findChanged(before, item).length > 0;

/** Notes what a change has made of a record. One without `_edits` was changed as a whole. */
export function noteEdits<Item extends DatedRecord>(
  before: Item,
  item: Item,
  moved: readonly string[] = [],
): Item {
  const at = toTime(item.updatedAt);
  const { rest, lists, fields } = readEdits(before);
  for (const name of [...findChanged(before, item), ...moved]) fields.set(name, at);
  return withEditTimes(item, rest, fields, lists);
}

/**
 * Notes that a backup has brought a task back. Steps that the backup lacks may have been added since, unless they
 * are among the `deleted` ones.
 */
export function noteRestored<Item extends DatedRecord>(
  before: Item,
  item: Item,
  deleted: readonly (readonly [name: string, at: number])[],
): Item {
  const { lists, fields } = readEdits(before);
  const at = toTime(item.updatedAt);
  const noted = new Map([...fields, ...deleted].filter(([name]) => isStep(name)));
  if (!(HOME in Object(before._edits?.fields))) return withEditTimes(item, at, noted, lists);
  // Other copies of a task are known by a note that it was moved, which stays only if it is later than the
  // time of all other fields. These must not be dated earlier instead, or known edits would win over them.
  const movedAt = readTime(at + 1);
  const moved = { ...item, updatedAt: new Date(movedAt).toISOString() };
  return withEditTimes(moved, at, noted.set(HOME, movedAt), lists);
}

export function withEditTimes<Item extends DatedRecord>(
  { _edits, ...item }: Item,
  rest: number,
  fields: ReadonlyMap<string, number>,
  lists = rest,
): Item {
  const at = toTime(item.updatedAt);
  const old = [...fields.values()].filter((time) => time < at - KEPT_MS);
  const since = Math.max(rest, ...old);
  const listsSince = lists < rest ? lists : since;
  const kept = [...fields].filter(
    ([name, time]) => time > (isStep(name) ? listsSince : since) && !old.includes(time),
  );
  if (!kept.length && since >= at && listsSince >= since) return item as Item;
  const times = {
    ...{ at, rest: since },
    ...(listsSince < since && { lists: listsSince }),
    ...(kept.length && { fields: Object.fromEntries(kept) }),
  };
  return { ...item, _edits: times } as Item;
}

function findChanged(before: object, item: object): string[] {
  const [old, now] = [new Map(Object.entries(before)), new Map(Object.entries(item))];
  return [...new Set([...old.keys(), ...now.keys()])].flatMap((name) => {
    const [was, is] = [old.get(name), now.get(name)];
    if (was === is || isFieldApart(name)) return [];
    if (PART_LISTS.includes(name)) return findChangedParts(name, was, is);
    return toText(was) === toText(is) ? [] : toFieldName(name);
  });
}

type Part = { id: number | string; updatedAt?: unknown };

function findChangedParts(name: string, was: unknown, is: unknown): string[] {
  const [old, now] = [was, is].map((list) => (Array.isArray(list) ? (list as Part[]) : []));
  const [former, next] = [old, now].map((list) => new Map(list?.map((part) => [part.id, part])));
  const stays = (other: typeof next) => (list: typeof old) =>
    list?.flatMap(({ id }) => (other?.has(id) ? id : [])).join();
  const isMoved = stays(next)(old) !== stays(former)(now);
  const changed = [...new Set([...(former?.keys() ?? []), ...(next?.keys() ?? [])])].filter(
    (id) => {
      const part = next?.get(id);
      // A part with an `updatedAt` holds its edit times itself.
      return !part || (!part.updatedAt && toText(part) !== toText(former?.get(id)));
    },
  );
  return [...(isMoved ? [name] : []), ...changed.map((id) => `${name} ${id}`)];
}

/** A field that was never set is as good as an empty one. */
const toText = (value: unknown) => JSON.stringify(value || value === 0 ? value : null);
