export const BOARD_KEY = 'nefo-pasteboard';
/** Cards that a merge removed because they were deleted elsewhere. Each device adds them to its trash. */
export const BOARD_RECOVERY_KEY = 'nefo-board-recovery';

/** `at` is the time of a change. `seq` is when it was stamped, which decides between equal times. */
export type BoardClock = { at: number; seq: number };
export type FieldClock = BoardClock & { removed?: true };
export type LifeClock = BoardClock & { deleted?: true };
export type TabMember = BoardClock & { present: boolean; order: number };

export type FieldClocks = Record<string, FieldClock>;
export type ThoughtStamps = { fields: FieldClocks; life: LifeClock };
export type TabMembers = Record<string, TabMember>;

export type BoardSyncMetadata = {
  version: 1;
  /** Grows with each stamp, even if this device's clock is behind. */
  revision: number;
  fields: FieldClocks;
  /** Deleted thoughts keep their entry, so that a copy on another device does not restore them. */
  thoughts: Record<string, ThoughtStamps>;
  restoredAt: number;
  /** When a writer last changed the card without a stamp, if it is unknown which fields it changed. */
  rewrittenAt?: number;
};

export type BoardTabList = { tabs: string[]; updatedAt: number; _members: TabMembers };
/** Older versions stored only the names of the tabs. */
export type StoredTabList = string[] | Partial<BoardTabList>;

/** The fields of a card that stamping and merging read. All others are copied as they are. */
export type StampedItem = StampedRecord & {
  thoughts?: readonly StampedRecord[];
  _boardSync?: BoardSyncMetadata;
};
type StampedRecord = {
  id: number | string;
  createdAt?: number | string | null;
  updatedAt?: number | string | null;
};

/** `history`: an undo or redo, which keeps the undone change's time. `restore`: from the trash. */
export type StampOptions = { history?: boolean; restore?: boolean };

/** Stamps the changes since the previous list. Cards that were stamped elsewhere stay as they are. */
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

/**
 * Stamps changes by writers that set no stamps, such as the cloud API: fields that differ from the
 * known list get the time of the change. This has to happen before the card is stamped again, since
 * afterwards nothing shows which fields were changed.
 */
export function stampRewrites<Item extends StampedItem>(
  known: readonly Item[],
  arrived: readonly Item[],
): readonly Item[] {
  const isRewritten = ({ updatedAt, _boardSync }: Item) =>
    time(updatedAt) > time(_boardSync?.revision);
  if (!arrived.some(isRewritten)) return arrived;
  const former = new Map(known.map((item) => [String(item.id), item]));
  return arrived.map((item) => {
    const before = former.get(String(item.id));
    if (!before || !isRewritten(item) || time(item.updatedAt) <= time(before.updatedAt))
      return item;
    const revision = item._boardSync?.revision;
    const isStampedElsewhere = revision && revision !== before._boardSync?.revision;
    return isStampedElsewhere ? item : stampBoardItem(before, item, time(item.updatedAt));
  });
}

export function stampBoardItem<Item extends StampedItem>(
  previous: Item | undefined,
  item: Item,
  now = Date.now(),
  { history = false, restore = false }: StampOptions = {},
): Item {
  const base = readItem(previous ?? item);
  const clocks = clocksOf(base.fields);
  const stamp = Math.max(now, base.revision + 1);
  const before = thoughtsById(previous);
  const after = thoughtsById(item);
  const stamps = new Map(base.stamps);

  for (const id of new Set([...before.keys(), ...after.keys()])) {
    const old = before.get(id);
    const thought = after.get(id);
    let { fields, life } = readThoughtStamps(
      stamps.get(id),
      old ?? thought,
      previous?.updatedAt || item.updatedAt,
    );
    if (!old) {
      life = { at: history ? life.at || latest(fields).at : stamp, seq: stamp };
    } else if (!thought) {
      life = deletion(fields, stamp);
    }
    if (thought && !restore) fields = stampFields(old, thought, fields, stamp, history);
    stamps.set(id, { fields, life });
  }

  return {
    ...item,
    _boardSync: {
      version: 1,
      revision: stamp,
      fields: restore ? clocks : stampFields(previous, item, clocks, stamp, history),
      thoughts: Object.fromEntries(stamps),
      restoredAt: restore ? stamp : base.restoredAt,
      ...(base.rewrittenAt && { rewrittenAt: base.rewrittenAt }),
    },
  };
}

/** Adds stamps to a card that has none, from its own times. */
export function initializeBoardItem<Item extends StampedItem>(item: Item): Item {
  if (item._boardSync) return item;
  const { revision, restoredAt, fields, thoughts } = readItem(item);
  const stamps = [...thoughts].map(
    ([id, thought]) => [id, readThoughtStamps(undefined, thought, item.updatedAt)] as const,
  );
  return {
    ...item,
    _boardSync: {
      version: 1,
      revision,
      fields: clocksOf(fields),
      thoughts: Object.fromEntries(stamps),
      restoredAt,
    },
  };
}

export function mergeBoardItems<Item extends StampedItem>(
  left: readonly Item[] = [],
  right: readonly Item[] = [],
): Item[] {
  // An empty entry in one list must not stop the merge.
  const ours = left.filter(Boolean).map(initializeBoardItem);
  const merged = new Map(ours.map((item) => [String(item.id), item]));
  for (const item of right.filter(Boolean)) {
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
  // Most cards of two boards are equal and need no merge.
  if (left._boardSync && isSame(left, right)) return { thoughts: [], ...left };

  const ours = readItem(left);
  const theirs = readItem(right);
  const fields = mergeFields(ours, theirs);
  const thoughts: StampedRecord[] = [];
  const stamps = new Map<string, ThoughtStamps>();

  for (const id of new Set([
    ...ours.thoughts.keys(),
    ...theirs.thoughts.keys(),
    ...ours.stamps.keys(),
    ...theirs.stamps.keys(),
  ])) {
    const our = readThought(ours, id, theirs);
    const their = readThought(theirs, id, ours);
    const life = isLater({ clock: their.life }, { clock: our.life }) ? their.life : our.life;
    const merged = mergeFields(our, their);
    const clocks = clocksOf(merged);
    const thought = theirs.thoughts.get(id) ?? ours.thoughts.get(id);
    if (thought && (!life.deleted || latest(clocks).at > life.at)) {
      thoughts.push({ id: thought.id, ...valuesOf(merged) });
    }
    stamps.set(id, { fields: clocks, life });
  }

  const { id, updatedAt } = theirs.updatedAt > ours.updatedAt ? right : left;
  const rewrittenAt = Math.max(ours.rewrittenAt, theirs.rewrittenAt);
  return {
    id,
    updatedAt,
    ...valuesOf(fields),
    thoughts: thoughts.sort(compareThoughts),
    _boardSync: {
      version: 1,
      revision: Math.max(ours.revision, theirs.revision, ours.unstampedAt, theirs.unstampedAt),
      fields: clocksOf(fields),
      thoughts: Object.fromEntries(stamps),
      restoredAt: Math.max(ours.restoredAt, theirs.restoredAt),
      ...(rewrittenAt && { rewrittenAt }),
    },
  };
}

/** A card that was restored after its deletion is not deleted, even if a device still has the mark. */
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
  const { tabs: before, members, updatedAt } = readTabList(previous);
  // The clock of the device that wrote the list may be ahead, and this change must be later.
  const stamp = Math.max(now, ...[...members.values()].map(({ at, seq }) => Math.max(at, seq) + 1));
  for (const name of new Set([...before, ...names])) {
    const member = members.get(name);
    const order = names.indexOf(name);
    const present = order >= 0;
    if (present && before.includes(name) && member?.order === order) continue;
    members.set(name, {
      at: history && member ? member.at : stamp,
      seq: stamp,
      present,
      order: present ? order : (member?.order ?? 0),
    });
  }
  return {
    tabs: [...names],
    updatedAt: Math.max(stamp, updatedAt),
    _members: Object.fromEntries(members),
  };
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
  const stored: Partial<BoardTabList> = Array.isArray(list) ? { tabs: list } : (list ?? {});
  const { updatedAt, _members } = stored;
  const tabs = Array.isArray(stored.tabs) ? stored.tabs : [];
  const members = new Map<string, TabMember>([
    ...tabs.map((name, order) => [name, { ...clock(updatedAt), present: true, order }] as const),
    ...Object.entries(_members ?? {}),
  ]);
  return { tabs, updatedAt: time(updatedAt), members, isStamped: Boolean(_members) };
}

type Field = { value?: unknown; clock: FieldClock };
/**
 * A map instead of an object, since names and ids may be words such as `constructor` or
 * `__proto__`.
 */
type Fields = Map<string, Field>;

/** A card or a thought on one side of a merge. */
type Version = {
  fields: Fields;
  /** When the cloud API or the desktop application last changed the card without a stamp, or else 0. */
  rewrittenAt: number;
};

/** Reads a card. Without stamps, all fields count as changed at its last update. */
function readItem(item: StampedItem) {
  const stored = item._boardSync;
  const updatedAt = time(item.updatedAt);
  const revision = time(stored?.revision ?? updatedAt);
  const unstampedAt = stored && updatedAt > revision ? updatedAt : 0;
  return {
    updatedAt,
    revision,
    restoredAt: time(stored?.restoredAt),
    unstampedAt,
    rewrittenAt: unstampedAt || time(stored?.rewrittenAt),
    fields: readFields(item, stored?.fields),
    thoughts: thoughtsById(item),
    stamps: new Map(Object.entries(stored?.thoughts ?? {})),
  };
}

function thoughtsById(item: StampedItem | undefined): Map<string, StampedRecord> {
  const thoughts = Array.isArray(item?.thoughts) ? item.thoughts.filter(Boolean) : [];
  return new Map(thoughts.map((thought) => [String(thought.id), thought]));
}

type ItemVersion = ReturnType<typeof readItem>;

function readThought(item: ItemVersion, id: string, other: ItemVersion) {
  const thought = item.thoughts.get(id);
  const stored = item.stamps.get(id);
  const { fields, life } = readThoughtStamps(stored, thought, thought && item.updatedAt);
  const isRemoved = stored && !thought && !life.deleted && item.rewrittenAt;
  // An old change without a stamp must not restore what the other side has deleted since.
  const rewrittenAt = other.thoughts.has(id) ? item.rewrittenAt : item.unstampedAt;
  return {
    fields: readFields(thought, fields),
    rewrittenAt: thought ? rewrittenAt : 0,
    life: isRemoved ? deletion(fields, item.rewrittenAt) : life,
  };
}

function readThoughtStamps(
  stored: ThoughtStamps | undefined,
  thought: StampedRecord | undefined,
  fallback: unknown,
): ThoughtStamps {
  return {
    fields: clocksOf(readFields(thought, stored?.fields, fallback)),
    life: stored?.life ?? clock(thought?.updatedAt || fallback),
  };
}

/**
 * Marks a thought as deleted, dated by the last edit that this device knew of. So an edit that
 * another device made meanwhile is later and brings the thought back.
 */
function deletion(fields: FieldClocks, seq: number): LifeClock {
  return { at: latest(fields).at, seq, deleted: true };
}

const NEVER_CLOCKED = new Set(['id', 'updatedAt', 'thoughts', '_boardSync']);

function readFields(
  record: StampedRecord | undefined,
  clocks?: FieldClocks,
  fallback?: unknown,
): Fields {
  const fields: Fields = new Map();
  const since = clock(record?.updatedAt || record?.createdAt || fallback);
  for (const [name, value] of Object.entries(record ?? {})) {
    if (value !== undefined && !NEVER_CLOCKED.has(name)) fields.set(name, { value, clock: since });
  }
  for (const [name, clock] of Object.entries(clocks ?? {})) {
    const field = fields.get(name);
    if (field) field.clock = clock;
    else fields.set(name, { clock });
  }
  return fields;
}

function clocksOf(fields: Fields): FieldClocks {
  return Object.fromEntries([...fields].map(([name, { clock }]) => [name, clock]));
}

function valuesOf(fields: Fields): Record<string, unknown> {
  return Object.fromEntries(
    [...fields].flatMap(([name, { value }]) => (value === undefined ? [] : [[name, value]])),
  );
}

function stampFields(
  before: StampedRecord | undefined,
  after: StampedRecord,
  clocks: FieldClocks,
  stamp: number,
  history: boolean,
): FieldClocks {
  const old = readFields(before);
  const fresh = readFields(after);
  const stamped = new Map(Object.entries(clocks));
  for (const name of new Set([...old.keys(), ...fresh.keys()])) {
    const value = fresh.get(name)?.value;
    if (isSame(old.get(name)?.value, value)) continue;
    const prior = stamped.get(name);
    stamped.set(name, fieldClock(value, history && prior ? prior.at : stamp, stamp));
  }
  return Object.fromEntries(stamped);
}

function mergeFields(left: Version, right: Version): Fields {
  const merged: Fields = new Map();
  for (const name of new Set([...left.fields.keys(), ...right.fields.keys()])) {
    const our = left.fields.get(name) ?? NO_FIELD;
    const their = right.fields.get(name) ?? NO_FIELD;
    const isTie = compareBoardClocks(our.clock, their.clock) === 0;
    if (isTie && isSame(our.value, their.value)) merged.set(name, our);
    else if (isTie)
      merged.set(name, laterField(dateByUpdate(our, left), dateByUpdate(their, right)));
    else merged.set(name, laterField(our, their));
  }
  return merged;
}

const NO_FIELD: Field = { clock: { at: 0, seq: 0 } };

function dateByUpdate(field: Field, { rewrittenAt }: Version): Field {
  return rewrittenAt > field.clock.at
    ? { ...field, clock: fieldClock(field.value, rewrittenAt) }
    : field;
}

function laterField(our: Field, their: Field): Field {
  const [later, earlier] = isLater(their, our) ? [their, our] : [our, their];
  // A deleted thought keeps the clocks of its fields, but not their values.
  return later.value === undefined && !later.clock.removed
    ? { ...later, value: earlier.value }
    : later;
}

/**
 * Whether the left field was changed later. If both clocks are equal, the greater text counts as
 * later, so that every device chooses the same side.
 */
function isLater(left: Field, right: Field): boolean {
  const order = compareBoardClocks(left.clock, right.clock);
  if (order) return order > 0;
  return toJson([left.value, left.clock]) > toJson([right.value, right.clock]);
}

export function compareBoardClocks(left?: BoardClock, right?: BoardClock): number {
  return (left?.at ?? 0) - (right?.at ?? 0) || (left?.seq ?? 0) - (right?.seq ?? 0);
}

function compareThoughts(left: StampedRecord, right: StampedRecord): number {
  const order = time(left.createdAt) - time(right.createdAt);
  // Compared by the rules of one fixed language, so that every device finds the same order.
  return order || String(left.id).localeCompare(String(right.id), 'en');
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

/** Reads milliseconds, as number or text, or a date. Anything else is 0. */
function time(value: unknown): number {
  const ms = Number(value);
  return Number.isFinite(ms) ? ms : Date.parse(String(value)) || 0;
}

function isSame(left: unknown, right: unknown): boolean {
  if (left === right) return true;
  const text = toJson(left);
  return text !== TOO_DEEP && text === toJson(right);
}

/**
 * The value as JSON. A value that can't be written, for example one nested too deeply, must not
 * block changes of its card.
 */
function toJson(value: unknown): string {
  try {
    return JSON.stringify(value);
  } catch {
    return TOO_DEEP;
  }
}

const TOO_DEEP = '';
