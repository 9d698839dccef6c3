import { mergeTexts } from '../records/mergeTexts';
import { perObject } from '../records/perObject';
import { anId } from '../records/read/readFields';
import { stringifyEntry } from '../records/stringifyList';
import { isRecord } from '../utils/isRecord';

/** Milliseconds, then the window's name: no two are equal, so all windows agree on the latest. */
type Stamp = string;

export type PartChange = {
  id: string;
  /** The whole new value, except of an added list. An edit alone never brings a removed part back. */
  text?: string;
  /** What has changed inside. */
  inside?: readonly PartChange[];
  isThere?: boolean;
  /** The id of the part before an added one. The first part has none. */
  after?: string;
  /**
   * The former text of what the user writes, and of a record so new that another window may have given its id
   * to another record.
   */
  was?: string;
};

type Note = {
  text?: string;
  textAt: Stamp;
  /** All that was heard of a text that the user writes. */
  writes: Write[];
  inside: Notes;
  isThere?: boolean;
  after?: string;
  thereAt: Stamp;
  addedAt: Stamp;
  heardAt: Stamp;
};

type Write = { at: Stamp; was: string; text: string };

/** The latest that was heard of each part, by its id. */
export type Notes = Map<string, Note>;

/** The members that hold what the user writes. If two windows change one at once, the words of both stay. */
const WRITTEN = ['text', 'content', 'note'];

/** The id under which the order of a list is noted. No entry has it. */
export const ORDER = '';

/**
 * The id of a new record is its time in milliseconds. While an id is no older than this, another window may
 * have given it to another record.
 */
const NEW_MS = 5000;
/** Is added to the later one of two equal ids. No window has given ids of that time yet. */
const ID_STEP = 1000;

/** What one write changed inside a list or a record. */
export function findChanges(before: object, after: object, now: number): PartChange[] {
  const [old, next] = cutEqualEnds(before, after).map(partsById) as [Parts, Parts];
  const changes: PartChange[] = [];
  const recall = (id: string) =>
    isNewId(id, now) || WRITTEN.includes(id) ? stringifyEntry(old.get(id)) : undefined;
  for (const id of old.keys()) {
    // A damaged list may hold an id twice, and only one of the two may be gone.
    const isGone = !next.has(id) && !partsById(after).has(id);
    if (isGone)
      changes.push({ id, isThere: false, was: recall(id), inside: compareLists(old.get(id), []) });
  }
  let previous: string | undefined;
  for (const [id, value] of next) {
    const former = old.get(id);
    if (!old.has(id)) {
      const inside = compareLists([], value);
      const text = inside ? undefined : stringifyEntry(value);
      changes.push({ id, text, inside, isThere: true, after: previous });
    } else if (former !== value && stringifyEntry(former) !== stringifyEntry(value)) {
      const change = hasSameParts(former, value)
        ? { inside: findChanges(former, Object(value), now) }
        : { text: stringifyEntry(value) };
      changes.push({ id, ...change, was: recall(id) });
    }
    previous = id;
  }
  if (Array.isArray(after)) {
    const kept = [...next.keys()].filter((id) => old.has(id)).values();
    const isMoved = [...old.keys()].some((id) => next.has(id) && id !== kept.next().value);
    if (isMoved) changes.push({ id: ORDER, text: JSON.stringify([...partsById(after).keys()]) });
  }
  return changes;

  /**
   * A card gets its list of thoughts only with the first one, which two windows may add at once. So a list comes and
   * goes entry by entry.
   */
  function compareLists(former: unknown, value: unknown) {
    const areLists = isRecord(after) && Array.isArray(former) && Array.isArray(value);
    return areLists && hasSameParts(former, value) ? findChanges(former, value, now) : undefined;
  }
}

/** A press changes one record of thousands. Only that one has to be compared, with the one before it. */
function cutEqualEnds(before: object, after: object): [object, object] {
  if (!Array.isArray(before) || !Array.isArray(after)) return [before, after];
  const shorter = Math.min(before.length, after.length);
  let start = 0;
  while (start < shorter && before[start] === after[start]) start++;
  let end = 0;
  while (end < shorter - start && before.at(-1 - end) === after.at(-1 - end)) end++;
  const first = Math.max(start - 1, 0);
  return [before.slice(first, before.length - end), after.slice(first, after.length - end)];
}

/** Notes what a window has changed. The news of several windows may come in any order. */
export function noteChanges(notes: Notes, changes: readonly PartChange[], at: Stamp) {
  for (const change of changes) noteChange(notes, findTwin(notes, change), at);
}

function noteChange(notes: Notes, change: PartChange, at: Stamp) {
  const { id, text, was, inside = [], isThere, after } = change;
  const note = notes.get(id) ?? createNote();
  const isTaken = note.addedAt && (note.isThere || at < note.thereAt) && text !== note.text;
  if (isThere && isTaken && isNewId(id, Number.parseFloat(at))) {
    noteTwin(notes, note, change, at);
    return;
  }
  notes.set(id, note);
  if (at > note.heardAt) note.heardAt = at;
  if (WRITTEN.includes(id)) {
    note.writes.push({ at, was: was ?? NO_WORDS, text: text ?? NO_WORDS });
    note.text = joinWrites(note.writes);
  } else if (text !== undefined && at > note.textAt) note.text = text;
  if (text !== undefined && at > note.textAt) note.textAt = at;
  noteChanges(note.inside, inside, at);
  if (isThere) note.addedAt = at;
  if (isThere !== undefined && at > note.thereAt) {
    Object.assign(note, { isThere, after, thereAt: at });
  }
}

/**
 * Two windows may change the same words before they hear of each other. Then the words of both stay. All windows join them
 * in the same order, or else each would put its own result back in turn.
 */
function joinWrites(writes: Write[]): string {
  const read = (text: string) => String(JSON.parse(text) ?? '');
  writes.sort((one, other) => Number(one.at > other.at) - Number(one.at < other.at));
  return writes.reduce(
    (joined, { was, text }) =>
      joined === was ? text : JSON.stringify(mergeTexts(read(was), read(joined), read(text))),
    writes[0]?.was ?? NO_WORDS,
  );
}

const NO_WORDS = '""';

/** Two windows have added a record in the same millisecond. Both stay, the later under a new id. */
function noteTwin(notes: Notes, note: Note, change: PartChange, at: Stamp) {
  if (at > note.addedAt) {
    noteChange(notes, withNextId(change), at);
    return;
  }
  const { id, isThere } = change;
  notes.delete(id);
  noteChange(notes, change, at);
  const later = withNextId({ id, text: readNote(note), isThere, after: note.after });
  noteChange(notes, later, note.addedAt);
  const removal = { id: later.id, isThere: false, was: later.text };
  if (!note.isThere) noteChanges(notes, [removal], note.thereAt);
}

const createNote = (): Note => ({
  textAt: '',
  writes: [],
  inside: new Map(),
  thereAt: '',
  addedAt: '',
  heardAt: '',
});

/** The text of an added part, with all that was changed in it since. */
const readNote = (note: Note): string | undefined =>
  note.text && stringifyEntry(restorePart(JSON.parse(note.text), note, ''));

/**
 * Finds the record that a change is meant for. A window may change its own new record before it hears that
 * the record got another id, because another window had taken the same.
 */
function findTwin(notes: Notes, change: PartChange): PartChange {
  if (change.was === undefined || WRITTEN.includes(change.id)) return change;
  for (let twin = change, note = notes.get(twin.id); note; note = notes.get(twin.id)) {
    if (readNote(note) === twin.was) return twin;
    twin = withNextId(twin);
  }
  return change;
}

function withNextId({ id, text, was, ...change }: PartChange): PartChange {
  const next = Number(id) + ID_STEP;
  const rename = (text?: string) => text && JSON.stringify({ ...JSON.parse(text), id: next });
  return { ...change, id: String(next), text: rename(text), was: rename(was) };
}

/**
 * The changes to parts that the window `mover` has removed, perhaps to put them elsewhere. Each change is
 * answered only once.
 */
export function takeMissed(notes: Notes, mover: string): [id: string, changes: Notes][] {
  return [...notes].flatMap(([id, note]) => {
    const { inside, isThere, thereAt } = note;
    if (isThere !== false) return takeMissed(inside, mover);
    if (!inside.size || !thereAt.endsWith(mover)) return [];
    note.inside = new Map();
    return [[id, inside]];
  });
}

/** Looking for a removed part takes time in a long list, and most changes remove none. */
export const hasRemoved = (changes: readonly PartChange[]): boolean =>
  changes.some(({ isThere, inside = [] }) => isThere === false || hasRemoved(inside));

/**
 * Forgets the changes that a part already had when it was removed at that time. Where it stands now, it may have been
 * changed again since.
 */
export function forgetMoved(notes: Notes, before: object, at: Stamp) {
  for (const [id, value] of partsById(before)) {
    const note = notes.get(id);
    if (!note || !isObject(value)) continue;
    if (note.thereAt !== at) forgetMoved(note.inside, value, at);
    else note.inside = new Map([...note.inside].filter((one) => isMissing(value, new Map([one]))));
  }
}

const isMissing = (value: object, notes: Notes) => restoreChanges(value, notes) !== value;

export function forgetChanges(notes: Notes, before: Stamp) {
  for (const [id, { heardAt }] of notes) if (heardAt < before) notes.delete(id);
}

/** Puts back what a stored value lacks of the changes. Answers the same object when it lacks nothing. */
export function restoreChanges<Value extends object>(
  stored: Value,
  notes: Notes,
  since = '',
): Value {
  const parts = toParts(stored);
  const present = new Set<string>();
  const doubled = new Set<string>();
  for (const [id] of parts) (present.has(id) ? doubled : present).add(id);

  const restored = parts.flatMap((part): Part[] => {
    const [id, value] = part;
    const note = notes.get(id);
    // If two entries have one id, it is unknown which of them was meant.
    if (!note || doubled.has(id)) return [part];
    if (note.isThere === false && note.thereAt > since) return [];
    const next = restorePart(value, note, since);
    return [next === value ? part : [id, next]];
  });

  const lost = [...notes]
    .filter(([id, { isThere, thereAt }]) => isThere && thereAt > since && !present.has(id))
    .sort(([, a], [, b]) => Number(a.thereAt > b.thereAt) - Number(a.thereAt < b.thereAt));
  for (const [id, note] of lost) {
    const place = restored.findIndex(([other]) => other === note.after) + 1;
    const value = restorePart(JSON.parse(note.text ?? '[]'), note, since);
    restored.splice(place || !note.after ? place : restored.length, 0, [id, value]);
  }

  const isList = Array.isArray(stored);
  const ordered = isList ? restoreOrder(restored, notes, since) : restored;
  if (ordered.length === parts.length && ordered.every((part, place) => part === parts[place])) {
    return stored;
  }
  return (isList ? ordered.map(([, value]) => value) : Object.fromEntries(ordered)) as Value;
}

function restorePart(value: unknown, { text, textAt, inside }: Note, since: Stamp): unknown {
  const isNewer = text !== undefined && textAt > since;
  const base = isNewer && text !== stringifyEntry(value) ? JSON.parse(text) : value;
  const next = isObject(base) ? restoreChanges(base, inside, isNewer ? textAt : since) : base;
  // If only the order of the members differs, the value stays as it is.
  return hasSameParts(value, next) && !findChanges(value, next, 0).length ? value : next;
}

/** Sorts the parts as they were last sorted. Parts that were added since then keep their places. */
function restoreOrder(parts: Part[], notes: Notes, since: Stamp): Part[] {
  const { text, textAt = '' } = notes.get(ORDER) ?? {};
  if (!text || textAt <= since) return parts;
  const places = new Map((JSON.parse(text) as string[]).map((id, place) => [id, place]));
  for (const [id, { isThere, thereAt }] of notes) {
    if (isThere && thereAt > textAt) places.delete(id);
  }
  const placeOf = ([id]: Part) => places.get(id) ?? -1;
  const sorted = parts
    .filter((part) => placeOf(part) >= 0)
    .sort((one, other) => placeOf(one) - placeOf(other))
    .values();
  return parts.map((part) => (placeOf(part) < 0 ? part : (sorted.next().value ?? part)));
}

/** A list consists of its entries by id, a record of its members by name. All else is one piece. */
type Part = [id: string, value: unknown];
type Parts = ReadonlyMap<string, unknown>;

const toParts = (value: object): Part[] =>
  Array.isArray(value)
    ? value.map((entry) => [getEntryId(entry), entry])
    : Object.entries(value).filter(([, member]) => member !== undefined);

export const partsById = perObject((value: object): Parts => new Map(toParts(value)));

/** An entry without an id is known by its text. */
function getEntryId(entry: unknown): string {
  return String(anId(Object(entry).id) ?? '') || stringifyEntry(entry);
}

function hasSameParts(one: unknown, other: unknown): one is object {
  if (Array.isArray(one) && Array.isArray(other)) {
    return [one, other].every((list) => partsById(list).size === list.length);
  }
  return isRecord(one) && isRecord(other);
}

const isObject = (value: unknown): value is object => typeof value === 'object' && value !== null;

const isNewId = (id: string, now: number) => Math.abs(Number(id) - now) < NEW_MS;
