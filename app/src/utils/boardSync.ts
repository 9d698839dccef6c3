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
export type StoredTabList = readonly string[] | Partial<BoardTabList>;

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
    let { fields, life } =
      thoughts.get(id) ??
      defaultThoughtStamps(old ?? thought, previous?.updatedAt || item.updatedAt);
    if (!old) {
      life = { at: history ? life.at || latest(fields).at : stamp, seq: stamp };
    } else if (!thought) {
      // An edit that the deleting side had not seen is later than this, and keeps the thought.
      life = { at: latest(fields).at, seq: stamp, deleted: true };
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

/** Stamps each tab that was added, removed or moved. */
export function stampPartitionList(
  previous: StoredTabList | null | undefined,
  names: readonly string[],
  now = Date.now(),
  { history = false }: StampOptions = {},
): BoardTabList {
  const before = tabNames(previous);
  const members = tabMembers(previous);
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

function tabNames(list: StoredTabList | null | undefined): readonly string[] {
  return (isNameList(list) ? list : list?.tabs) ?? [];
}

function tabMembers(list: StoredTabList | null | undefined): Map<string, TabMember> {
  const { updatedAt, _members } = isNameList(list) || !list ? {} : list;
  const since = clock(updatedAt);
  return new Map([
    ...tabNames(list).map((name, order) => [name, { ...since, present: true, order }] as const),
    ...Object.entries(_members ?? {}),
  ]);
}

function isNameList(list: StoredTabList | null | undefined): list is readonly string[] {
  return Array.isArray(list);
}

/** A record that was never stamped counts as changed at its last update. */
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

function defaultThoughtStamps(
  thought: StampedRecord | undefined,
  fallback: unknown,
): ThoughtStamps {
  return {
    fields: defaultClocks(thought, fallback),
    life: clock(thought?.updatedAt || fallback),
  };
}

function defaultClocks(record: StampedRecord | undefined, fallback?: unknown): FieldClocks {
  const since = clock(record?.updatedAt || record?.createdAt || fallback);
  return Object.fromEntries([...clockedFields(record).keys()].map((name) => [name, since]));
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
    if (isSame(old.get(name), fresh.get(name))) continue;
    const prior = stamped.get(name);
    const at = history && prior ? prior.at : stamp;
    stamped.set(name, { at, seq: stamp, ...(!fresh.has(name) && { removed: true }) });
  }
  return Object.fromEntries(stamped);
}

const NEVER_CLOCKED = new Set(['id', 'updatedAt', 'thoughts', '_boardSync']);

/** A map, since a field or an id may be called `constructor` or `__proto__`. */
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

function latest(clocks: FieldClocks): BoardClock {
  return Object.values(clocks).reduce<BoardClock>(
    (last, next) => (compareBoardClocks(next, last) > 0 ? next : last),
    { at: 0, seq: 0 },
  );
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
