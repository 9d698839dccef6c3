export const BOARD_KEY = 'nefo-pasteboard';
export const BOARD_RECOVERY_KEY = 'nefo-board-recovery';

/** `at` places a change in time; `seq` is when it was stamped and orders changes of the same time. */
export type BoardClock = { at: number; seq: number };
export type FieldClock = BoardClock & { removed?: true };
export type LifeClock = BoardClock & { deleted?: true };
export type TabMember = BoardClock & { present: boolean; order: number };

export type FieldClocks = Record<string, FieldClock>;
export type ThoughtStamps = { fields: FieldClocks; life: LifeClock };
export type TabMembers = Record<string, TabMember>;

export type BoardSyncMetadata = {
  version: 1;
  /** Rises with every stamping, also when this device's clock lags behind. */
  revision: number;
  fields: FieldClocks;
  /** Deleted thoughts keep their entry, so that another device's copy does not bring them back. */
  thoughts: Record<string, ThoughtStamps>;
  restoredAt: number;
};

export type BoardTabList = { tabs: string[]; updatedAt: number; _members: TabMembers };
/** Older versions stored the bare names. */
export type StoredTabList = string[] | Partial<BoardTabList>;

/** What stamps and merges need to know of a card; all its other fields are theirs to carry. */
export type StampedItem = StampedRecord & {
  thoughts?: readonly StampedRecord[];
  _boardSync?: BoardSyncMetadata;
};
type StampedRecord = {
  id: number | string;
  createdAt?: number | string | null;
  updatedAt?: number | string | null;
};

/** `history` marks an undo or redo, `restore` a card's way back from the trash. */
export type StampOptions = { history?: boolean; restore?: boolean };

export function compareBoardClocks(left?: BoardClock, right?: BoardClock): number {
  return (left?.at ?? 0) - (right?.at ?? 0) || (left?.seq ?? 0) - (right?.seq ?? 0);
}

/** Stamps what changed since the previous list; a card that was stamped elsewhere stays as it is. */
export function stampBoardItems<Item extends StampedItem>(
  previous: readonly Item[] | null | undefined,
  next: readonly Item[],
  now = Date.now(),
  options: StampOptions = {},
): Item[] {
  const known = new Map(previous?.map((item) => [String(item.id), item]));
  return next.map((item) => {
    const before = known.get(String(item.id));
    const revision = item._boardSync?.revision;
    const isStampedElsewhere = revision && revision !== before?._boardSync?.revision;
    return isStampedElsewhere || isSame(before, item)
      ? item
      : stampBoardItem(before, item, now, options);
  });
}

export function stampBoardItem<Item extends StampedItem>(
  previous: Item | undefined,
  item: Item,
  now = Date.now(),
  { history = false, restore = false }: StampOptions = {},
): Item {
  const base = readMetadata(previous ?? item);
  const stamp = Math.max(now, base.revision + 1);
  const before = thoughtsById(previous);
  const after = thoughtsById(item);
  const thoughts = new Map(Object.entries(base.thoughts));

  for (const id of new Set([...before.keys(), ...after.keys()])) {
    const old = before.get(id);
    const thought = after.get(id);
    let { fields, life } = readThoughtStamps(
      thoughts.get(id),
      old ?? thought,
      previous?.updatedAt || item.updatedAt,
    );
    if (!old) {
      life = { at: history ? life.at || latest(fields).at : stamp, seq: stamp };
    } else if (!thought) {
      life = deletion(fields, stamp);
    }
    if (thought && !restore) fields = stampFields(old, thought, fields, stamp, history);
    thoughts.set(id, { fields, life });
  }

  return {
    ...item,
    _boardSync: {
      version: 1,
      revision: stamp,
      fields: restore ? base.fields : stampFields(previous, item, base.fields, stamp, history),
      thoughts: Object.fromEntries(thoughts),
      restoredAt: restore ? stamp : base.restoredAt,
    },
  };
}

/** Gives a card that was never stamped the clocks that its times imply. */
export function initializeBoardItem<Item extends StampedItem>(item: Item): Item {
  if (item._boardSync) return item;
  const thoughts = [...thoughtsById(item)].map(
    ([id, thought]) => [id, readThoughtStamps(undefined, thought, item.updatedAt)] as const,
  );
  return {
    ...item,
    _boardSync: { ...readMetadata(item), thoughts: Object.fromEntries(thoughts) },
  };
}

export function mergeBoardItems<Item extends StampedItem>(
  left: readonly Item[] = [],
  right: readonly Item[] = [],
): Item[] {
  const merged = new Map(left.map((item) => [String(item.id), initializeBoardItem(item)]));
  for (const item of right) {
    const id = String(item.id);
    merged.set(id, mergeBoardItem(merged.get(id), item));
  }
  return [...merged.values()];
}

/** Decides each field and each thought on its own, so that edits made on two devices both survive. */
export function mergeBoardItem<Item extends StampedItem>(left: Item | undefined, right: Item): Item;
export function mergeBoardItem<Item extends StampedItem>(left: Item, right: Item | undefined): Item;
export function mergeBoardItem(left?: StampedItem, right?: StampedItem): StampedItem | undefined {
  if (!left || !right) {
    const only = left ?? right;
    return only && initializeBoardItem(only);
  }
  const ours = readVersion(left);
  const theirs = readVersion(right);
  const { fields, clocks } = mergeFields(ours, theirs);
  const thoughts: StampedRecord[] = [];
  const stamps = new Map<string, ThoughtStamps>();

  for (const id of new Set([
    ...ours.thoughts.keys(),
    ...theirs.thoughts.keys(),
    ...ours.stamps.keys(),
    ...theirs.stamps.keys(),
  ])) {
    const our = readThought(ours, id);
    const their = readThought(theirs, id);
    const merged = mergeFields(our, their);
    const life = isLater({ clock: their.life }, { clock: our.life }) ? their.life : our.life;
    const thought = their.record ?? our.record;
    if (thought && (!life.deleted || latest(merged.clocks).at > life.at)) {
      thoughts.push({ id: thought.id, ...merged.fields });
    }
    stamps.set(id, { fields: merged.clocks, life });
  }

  const { id, updatedAt } = time(left.updatedAt) >= time(right.updatedAt) ? left : right;
  return {
    id,
    updatedAt,
    ...fields,
    thoughts: thoughts.sort(compareThoughts),
    _boardSync: {
      version: 1,
      revision: Math.max(ours.revision, theirs.revision, ours.unstampedAt, theirs.unstampedAt),
      fields: clocks,
      thoughts: Object.fromEntries(stamps),
      restoredAt: Math.max(ours.restoredAt, theirs.restoredAt),
    },
  };
}

/** A restore later than the deletion wins, also on a device that still holds the tombstone. */
export function isBoardItemDeleted(
  item: StampedItem,
  deletedAt: number | string | null | undefined,
): boolean {
  return Boolean(deletedAt) && time(item._boardSync?.restoredAt) <= time(deletedAt);
}

/** Stamps each tab that was added, removed or moved. */
export function stampPartitionList(
  previous: StoredTabList | null | undefined,
  names: readonly string[],
  now = Date.now(),
  { history = false }: StampOptions = {},
): BoardTabList {
  const { tabs: before, members } = readTabList(previous);
  for (const name of new Set([...before, ...names])) {
    const member = members.get(name);
    const order = names.indexOf(name);
    const present = order >= 0;
    if (present && before.includes(name) && member?.order === order) continue;
    members.set(name, {
      at: history && member ? member.at : now,
      seq: now,
      present,
      order: present ? order : (member?.order ?? 0),
    });
  }
  return { tabs: [...names], updatedAt: now, _members: Object.fromEntries(members) };
}

/** Decides each tab on its own, so that edits made on two devices both survive. */
export function mergePartitionLists<List extends StoredTabList | null | undefined>(
  left: List,
  right: List,
): List | BoardTabList {
  if (!left || !right) return left || right;
  const ours = readTabList(left);
  const theirs = readTabList(right);
  if (!ours.isStamped && !theirs.isStamped)
    return theirs.updatedAt >= ours.updatedAt ? right : left;

  const { members } = ours;
  for (const [name, their] of theirs.members) {
    const our = members.get(name);
    if (!our || isLater({ clock: their }, { clock: our })) members.set(name, their);
  }
  return {
    tabs: [...members]
      .filter(([, member]) => member.present)
      .sort(([a, left], [b, right]) => (left.order ?? 0) - (right.order ?? 0) || (a < b ? -1 : 1))
      .map(([name]) => name),
    updatedAt: Math.max(ours.updatedAt, theirs.updatedAt),
    _members: Object.fromEntries(members),
  };
}

function readTabList(list: StoredTabList | null | undefined) {
  const {
    tabs = [],
    updatedAt,
    _members,
  }: Partial<BoardTabList> = Array.isArray(list) ? { tabs: list } : (list ?? {});
  const members = new Map<string, TabMember>([
    ...tabs.map((name, order) => [name, { ...clock(updatedAt), present: true, order }] as const),
    ...Object.entries(_members ?? {}),
  ]);
  return { tabs, updatedAt: time(updatedAt), members, isStamped: Boolean(_members) };
}

/** A card that was never stamped counts as changed at its last update. */
function readMetadata(item: StampedItem): BoardSyncMetadata {
  const stored = item._boardSync;
  return {
    version: 1,
    revision: time(stored?.revision ?? item.updatedAt),
    fields: { ...defaultClocks(item), ...stored?.fields },
    thoughts: { ...stored?.thoughts },
    restoredAt: time(stored?.restoredAt),
  };
}

function readThoughtStamps(
  stored: ThoughtStamps | undefined,
  thought: StampedRecord | undefined,
  fallback: unknown,
): ThoughtStamps {
  return {
    fields: { ...defaultClocks(thought, fallback), ...stored?.fields },
    life: stored?.life ?? clock(thought?.updatedAt || fallback),
  };
}

function defaultClocks(record: StampedRecord | undefined, fallback?: unknown): FieldClocks {
  const since = clock(record?.updatedAt || record?.createdAt || fallback);
  return Object.fromEntries([...clockedFields(record).keys()].map((name) => [name, since]));
}

/** An edit that the deleting side had not seen is later than this, and keeps the thought. */
function deletion(fields: FieldClocks, seq: number): LifeClock {
  return { at: latest(fields).at, seq, deleted: true };
}

function stampFields(
  before: StampedRecord | undefined,
  after: StampedRecord,
  clocks: FieldClocks,
  stamp: number,
  history: boolean,
): FieldClocks {
  const stamped = new Map(Object.entries(clocks));
  const old = clockedFields(before);
  const fresh = clockedFields(after);
  for (const name of new Set([...old.keys(), ...fresh.keys()])) {
    const value = fresh.get(name);
    if (isSame(old.get(name), value)) continue;
    const prior = stamped.get(name);
    stamped.set(name, fieldClock(value, history && prior ? prior.at : stamp, stamp));
  }
  return Object.fromEntries(stamped);
}

/** One side of a merge: a card or a thought with its clocks. */
type Version = {
  record: StampedRecord | undefined;
  clocks: FieldClocks;
  /** The cloud API and the desktop's writer change cards without stamping them; else 0. */
  unstampedAt: number;
};
type Field = { value?: unknown; clock: FieldClock };

function readVersion(item: StampedItem) {
  const { revision, restoredAt, fields, thoughts } = readMetadata(item);
  const updatedAt = time(item.updatedAt);
  return {
    record: item,
    clocks: fields,
    unstampedAt: item._boardSync && updatedAt > revision ? updatedAt : 0,
    revision,
    restoredAt,
    thoughts: thoughtsById(item),
    stamps: new Map(Object.entries(thoughts)),
  };
}

function readThought(item: ReturnType<typeof readVersion>, id: string) {
  const thought = item.thoughts.get(id);
  const stored = item.stamps.get(id);
  const { fields, life } = readThoughtStamps(stored, thought, thought && item.record.updatedAt);
  const isRemoved = stored && !thought && item.unstampedAt;
  return {
    record: thought,
    clocks: fields,
    unstampedAt: thought ? item.unstampedAt : 0,
    life: isRemoved ? deletion(fields, item.unstampedAt) : life,
  };
}

function mergeFields(left: Version, right: Version) {
  const ours = readFields(left);
  const theirs = readFields(right);
  const fields = new Map<string, unknown>();
  const clocks = new Map<string, FieldClock>();
  for (const name of new Set([...ours.keys(), ...theirs.keys()])) {
    let our = ours.get(name) ?? NO_FIELD;
    let their = theirs.get(name) ?? NO_FIELD;
    if (!compareBoardClocks(our.clock, their.clock) && !isSame(our.value, their.value)) {
      our = dateByUpdate(our, left.unstampedAt);
      their = dateByUpdate(their, right.unstampedAt);
    }
    const [later, earlier] = isLater(their, our) ? [their, our] : [our, their];
    const value = later.value === undefined ? earlier.value : later.value;
    if (value !== undefined && !later.clock.removed) fields.set(name, value);
    clocks.set(name, later.clock);
  }
  return { fields: Object.fromEntries(fields), clocks: Object.fromEntries(clocks) };
}

const NO_FIELD: Field = { clock: { at: 0, seq: 0 } };

function readFields({ record, clocks }: Version): Map<string, Field> {
  const values = clockedFields(record);
  return new Map(
    Object.entries(clocks).map(([name, clock]) => [name, { value: values.get(name), clock }]),
  );
}

function dateByUpdate(field: Field, unstampedAt: number): Field {
  return unstampedAt ? { ...field, clock: fieldClock(field.value, unstampedAt) } : field;
}

/** Equal clocks fall to the greater text, so that every device chooses the same side. */
function isLater(left: Field, right: Field): boolean {
  const order = compareBoardClocks(left.clock, right.clock);
  if (order) return order > 0;
  return JSON.stringify([left.value, left.clock]) > JSON.stringify([right.value, right.clock]);
}

const NEVER_CLOCKED = new Set(['id', 'updatedAt', 'thoughts', '_boardSync']);

/** A map, like all that is looked up by a name or an id: one may be `constructor` or `__proto__`. */
function clockedFields(record: StampedRecord | undefined): Map<string, unknown> {
  return new Map(
    Object.entries(record ?? {}).filter(
      ([name, value]) => value !== undefined && !NEVER_CLOCKED.has(name),
    ),
  );
}

function thoughtsById(item: StampedItem | undefined): Map<string, StampedRecord> {
  return new Map(item?.thoughts?.map((thought) => [String(thought.id), thought]));
}

function compareThoughts(left: StampedRecord, right: StampedRecord): number {
  return (
    time(left.createdAt) - time(right.createdAt) || (String(left.id) < String(right.id) ? -1 : 1)
  );
}

function latest(clocks: FieldClocks): BoardClock {
  return Object.values(clocks).reduce<BoardClock>(
    (last, next) => (compareBoardClocks(next, last) > 0 ? next : last),
    NO_FIELD.clock,
  );
}

function fieldClock(value: unknown, at: number, seq = at): FieldClock {
  return value === undefined ? { at, seq, removed: true } : { at, seq };
}

function clock(value: unknown): BoardClock {
  const at = time(value);
  return { at, seq: at };
}

/** Milliseconds, digits or a date text; anything else is the beginning of time. */
function time(value: unknown): number {
  const ms = Number(value);
  return Number.isFinite(ms) ? ms : Date.parse(String(value)) || 0;
}

function isSame(left: unknown, right: unknown): boolean {
  return left === right || JSON.stringify(left) === JSON.stringify(right);
}
