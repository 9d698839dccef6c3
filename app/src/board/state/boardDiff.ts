import { isItemArchived } from '../../records/card/boardArchive';
import { type BoardItem, type BoardThought, cardsById } from '../../records/card/boardItem';
import { getItemPartition, withItemPartition } from '../../records/card/itemPartition';
import type { TabListKey } from '../../storage/board/commitBoardChange';
import { isRecord } from '../../utils/isRecord';

/**
 * A change is applied only where the stored value still equals `before`; `after` then replaces it.
 * A missing side means that there is no value.
 */
type Change<Value> = { before?: Value; after?: Value };

export type FieldChange = Change<unknown> & {
  path: readonly string[];
  /** Set if the change moves the card to another tab, whose name older cards keep in another field. */
  membership?: true;
};

export type ThoughtChange = Change<BoardThought> & {
  id: string;
  /** Null if the whole thought was added or deleted. */
  fields: FieldChange[] | null;
  /** The thought's position in the card after the change, or -1 if it was deleted. */
  index: number;
};

export type BoardItemChange =
  | (Change<BoardItem> & { id: string; fields?: undefined })
  | { id: string; fields: FieldChange[]; thoughts: ThoughtChange[] };

export type BoardDiff = readonly BoardItemChange[];

export type TabListChanges = Partial<Record<TabListKey, Required<Change<readonly string[]>>>>;

/** The changes that turn the first list of cards into the second, field by field. */
export function diffBoardItems(
  first: readonly BoardItem[],
  second: readonly BoardItem[],
): BoardItemChange[] {
  if (first === second) return [];
  return diffById(cardsById(first), cardsById(second), (id, before, after) => {
    if (!before || !after) return { id, before, after };
    const fields = diffCardFields(before, after);
    const thoughts = diffThoughts(before, after);
    return fields.length || thoughts.length ? { id, fields, thoughts } : [];
  });
}

/** Applies the changes, except to fields, thoughts and cards that were changed elsewhere meanwhile. */
export function applyBoardDiff(
  items: readonly BoardItem[],
  changes: BoardDiff,
  now: string,
): BoardItem[] {
  const cards = new Map(cardsById(items));
  for (const change of changes) {
    const { id } = change;
    const card = cards.get(id);
    if (change.fields) {
      if (card) cards.set(id, applyToCard(card, change.fields, change.thoughts, now));
    } else if (!change.before) {
      if (change.after && !card) cards.set(id, { ...change.after, updatedAt: now });
    } else if (card && isUntouched(card, change.before)) {
      cards.delete(id);
    }
  }
  return [...cards.values()];
}

/** The details of a link come by themselves, unless the user has written a title. */
function isUntouched(card: BoardItem, before: BoardItem): boolean {
  const { metadata } = card.metadata?.titleEdited ? card : before;
  return !diffBoardItems([before], [{ ...card, metadata }]).length;
}

/**
 * Applies a change to the names of one tab list. A tab that other cards have come to use is not
 * removed.
 */
export function applyTabListChange(
  names: readonly string[],
  key: TabListKey,
  partitions: TabListChanges,
  items: readonly BoardItem[],
): string[] {
  const change = partitions[key];
  if (!change) return [...names];
  const { before, after } = change;
  const isUserList = key === 'nefo-pasteboard-tabs';
  const other = partitions[isUserList ? 'nefo-pasteboard-archived-tabs' : 'nefo-pasteboard-tabs'];
  const goesOver = (name: string) =>
    Boolean(other?.after.includes(name) && !other.before.includes(name));
  const isHeld = (name: string) =>
    items.some(
      (item) =>
        getItemPartition(item) === name &&
        (!goesOver(name) || (isUserList && !isItemArchived(item))),
    );

  const next = names.filter(
    (name) => !before.includes(name) || after.includes(name) || isHeld(name),
  );
  for (const [place, name] of after.entries()) {
    if (!before.includes(name) && !next.includes(name)) next.splice(place, 0, name);
  }
  if (isUserList) return next;
  const open = new Set(items.filter((item) => !isItemArchived(item)).map(getItemPartition));
  return next.filter((name) => before.includes(name) || !open.has(name));
}

function diffCardFields(before: BoardItem, after: BoardItem): FieldChange[] {
  const fields = diffRecords(before, after).filter(
    ({ path: [name = ''] }) => !['thoughts', 'partition', 'tab'].includes(name),
  );
  const [from, to] = [getItemPartition(before), getItemPartition(after)];
  if (from !== to) fields.push({ path: ['partition'], before: from, after: to, membership: true });
  return fields;
}

function diffThoughts(first: BoardItem, second: BoardItem): ThoughtChange[] {
  const places = [...thoughtsById(second).keys()];
  return diffById(thoughtsById(first), thoughtsById(second), (id, before, after) => {
    const fields = before && after ? diffRecords(before, after) : null;
    return fields?.length === 0 ? [] : { id, before, after, fields, index: places.indexOf(id) };
  });
}

/** Calls `diff` for each id whose two records are not the same object. */
function diffById<Item, Change>(
  first: ReadonlyMap<string, Item>,
  second: ReadonlyMap<string, Item>,
  diff: (id: string, before?: Item, after?: Item) => Change | Change[],
): Change[] {
  return [...new Set([...first.keys(), ...second.keys()])].flatMap((id) => {
    const [before, after] = [first.get(id), second.get(id)];
    return before === after ? [] : diff(id, before, after);
  });
}

function diffRecords(
  before: object,
  after: object,
  parents: readonly string[] = [],
): FieldChange[] {
  const [left, right] = [new Map(Object.entries(before)), new Map(Object.entries(after))];
  return diffById<unknown, FieldChange>(left, right, (name, before, after) => {
    if (STAMPS.includes(name) || isSame(before, after)) return [];
    const path = [...parents, name];
    return isRecord(before) && isRecord(after)
      ? diffRecords(before, after, path)
      : { path, before, after };
  });
}

/** These fields are renewed by every change, so they are not compared. */
const STAMPS = ['_boardSync', 'updatedAt'];

function applyToCard(
  card: BoardItem,
  fields: readonly FieldChange[],
  changes: readonly ThoughtChange[],
  now: string,
): BoardItem {
  const changed = fields.reduce(
    (card, change) => (change.membership ? changeTab(card, change) : applyField(card, change)),
    card,
  );
  const thoughts = changes.reduce(
    (list, change) => applyToThoughts(list, change, now),
    card.thoughts ?? NO_THOUGHTS,
  );
  const isUntouched = thoughts === (card.thoughts ?? NO_THOUGHTS);
  if (changed === card && isUntouched) return card;
  return { ...changed, ...(!isUntouched && { thoughts }), updatedAt: now };
}

const NO_THOUGHTS: BoardThought[] = [];

function applyToThoughts(
  thoughts: BoardThought[],
  { id, before, after, fields, index }: ThoughtChange,
  now: string,
): BoardThought[] {
  const place = thoughts.findIndex((thought) => String(thought.id) === id);
  const thought = thoughts[place];
  if (fields) {
    const changed = thought && fields.reduce(applyField, thought);
    return changed && changed !== thought
      ? thoughts.with(place, { ...changed, updatedAt: now })
      : thoughts;
  }
  if (after) return thought ? thoughts : thoughts.toSpliced(Math.max(0, index), 0, after);
  const isAsItWas = thought && before && !diffRecords(before, thought).length;
  return isAsItWas ? thoughts.toSpliced(place, 1) : thoughts;
}

function changeTab(card: BoardItem, { before, after }: FieldChange): BoardItem {
  return getItemPartition(card) === before ? withItemPartition(card, after as string) : card;
}

function applyField<Item extends object>(record: Item, { path, before, after }: FieldChange): Item {
  const value = path.reduce<unknown>(
    (value, name) => (isRecord(value) ? value[name] : undefined),
    record,
  );
  return isSame(value, before) ? (withValue(record, path, after) as Item) : record;
}

function withValue(
  stored: unknown,
  [name = '', ...rest]: readonly string[],
  value: unknown,
): object {
  const record = isRecord(stored) ? stored : {};
  if (rest.length) return { ...record, [name]: withValue(record[name], rest, value) };
  const { [name]: _former, ...others } = record;
  return value === undefined ? others : { ...record, [name]: value };
}

function thoughtsById({ thoughts = [] }: BoardItem): Map<string, BoardThought> {
  return new Map(thoughts.map((thought) => [String(thought.id), thought]));
}

const isSame = (left: unknown, right: unknown) => JSON.stringify(left) === JSON.stringify(right);
