import { stringifyEntry } from '../records/stringifyList';

/** Milliseconds, then the window's name: no two are equal, so all windows agree on the latest. */
export type Stamp = string;

/** A text alone is an edit: it never brings a removed entry back. */
export type EntryChange = {
  id: string;
  text?: string;
  isThere?: boolean;
  /** The entry before an added one. */
  after?: string;
  /** The former text of an entry so new that another window may have given its id, too. */
  was?: string;
};

type Note = {
  text?: string;
  textAt: Stamp;
  isThere?: boolean;
  after?: string;
  thereAt: Stamp;
  addedAt: Stamp;
  heardAt: number;
};

/** The latest that was heard of each entry, by its id. */
export type Notes = Map<string, Note>;

/** The list itself has no id. Its note tells the order. */
const THE_LIST = '';

/** New records are named after the time, and for as long another window may take the same name. */
const NEW_MS = 5000;
/** By then, no other window has named anything after that time yet. */
const ID_STEP = 1000;

/** What one write changed. Entries that are the same object before and after cost nothing. */
export function findChanges(
  before: readonly unknown[],
  after: readonly unknown[],
  now: number,
): EntryChange[] {
  const { start, end } = findEqualEnds(before, after);
  const old = byId(before.slice(start, before.length - end));
  const next = byId(after.slice(start, after.length - end));
  const changes: EntryChange[] = [];
  const recall = (id: string) => (isNewId(id, now) ? stringifyEntry(old.get(id)) : undefined);

  const gone = [...old.keys()].filter((id) => !next.has(id));
  // A damaged list may hold an id twice, and only one of the two may be gone.
  const left = new Set(gone.length ? after.map(getEntryId) : []);
  for (const id of gone) {
    if (!left.has(id)) changes.push({ id, isThere: false, was: recall(id) });
  }

  let previous = start ? getEntryId(after[start - 1]) : undefined;
  for (const [id, entry] of next) {
    const text = stringifyEntry(entry);
    if (!old.has(id)) changes.push({ id, text, isThere: true, after: previous });
    else if (text !== stringifyEntry(old.get(id))) changes.push({ id, text, was: recall(id) });
    previous = id;
  }

  const kept = [...old.keys()].filter((id) => next.has(id));
  const order = [...next.keys()].filter((id) => old.has(id));
  if (order.some((id, place) => id !== kept[place])) {
    changes.push({ id: THE_LIST, text: JSON.stringify(after.map(getEntryId)) });
  }
  return changes;
}

/** The news of several windows may come in any order. */
export function noteChanges(
  notes: Notes,
  changes: readonly EntryChange[],
  at: Stamp,
  heardAt: number,
) {
  for (const change of changes) noteChange(notes, findTwin(notes, change), at, heardAt);
}

function noteChange(notes: Notes, change: EntryChange, at: Stamp, heardAt: number) {
  const { id, text, isThere, after } = change;
  const note = notes.get(id) ?? { textAt: '', thereAt: '', addedAt: '', heardAt };
  const wasThereThen = note.addedAt !== '' && (note.isThere || at < note.thereAt);
  if (isThere && wasThereThen && text !== note.text && isNewId(id, Number.parseFloat(at))) {
    // Two windows have added something in the same millisecond. Both stay, the later under a new id.
    if (at > note.addedAt) return noteChange(notes, withNextId(change), at, heardAt);
    const later = withNextId({ ...note, id, isThere });
    notes.delete(id);
    noteChange(notes, change, at, heardAt);
    noteChange(notes, later, note.addedAt, heardAt);
    const { id: laterId, text: was } = later;
    if (!note.isThere)
      noteChanges(notes, [{ id: laterId, isThere: false, was }], note.thereAt, heardAt);
    return;
  }
  notes.set(id, note);
  note.heardAt = heardAt;
  if (text !== undefined && at > note.textAt) Object.assign(note, { text, textAt: at });
  if (isThere) note.addedAt = at;
  if (isThere !== undefined && at > note.thereAt) {
    Object.assign(note, { isThere, after, thereAt: at });
  }
}

/** A window may go on with its own new record before it has heard that the id is another one's. */
function findTwin(notes: Notes, change: EntryChange): EntryChange {
  if (change.was === undefined) return change;
  for (let twin = change; notes.has(twin.id); twin = withNextId(twin)) {
    if (notes.get(twin.id)?.text === twin.was) return twin;
  }
  return change;
}

function withNextId({ id, text, was, ...change }: EntryChange): EntryChange {
  const next = Number(id) + ID_STEP;
  const rename = (text?: string) => text && JSON.stringify({ ...JSON.parse(text), id: next });
  return { ...change, id: String(next), text: rename(text), was: rename(was) };
}

export function forgetChanges(notes: Notes, heardBefore: number) {
  for (const [id, { heardAt }] of notes) if (heardAt < heardBefore) notes.delete(id);
}

/** Puts back what a stored list lacks of the changes. Answers the same list when it lacks nothing. */
export function restoreChanges(stored: readonly unknown[], notes: Notes): readonly unknown[] {
  const ids = stored.map(getEntryId);
  const present = new Set(ids);
  // Nobody can tell which of two entries with one id was meant.
  const isDoubled = (id: string) => ids.indexOf(id) !== ids.lastIndexOf(id);

  const list = stored.flatMap((entry, place) => {
    const id = ids[place] ?? '';
    const note = notes.get(id);
    if (!note || isDoubled(id)) return [entry];
    if (note.isThere === false) return [];
    return [
      note.text === undefined || note.text === stringifyEntry(entry)
        ? entry
        : JSON.parse(note.text),
    ];
  });

  const lost = [...notes].filter(([id, { isThere }]) => isThere && !present.has(id));
  lost.sort(([, a], [, b]) => (a.thereAt < b.thereAt ? -1 : 1));
  for (const [, { text = '', after }] of lost) {
    const place = list.findIndex((entry) => getEntryId(entry) === after) + 1;
    list.splice(place || after === undefined ? place : list.length, 0, JSON.parse(text));
  }

  const restored = restoreOrder(list, notes);
  const isSame =
    restored.length === stored.length && restored.every((entry, place) => entry === stored[place]);
  return isSame ? stored : restored;
}

/** What was added since then keeps its place. */
function restoreOrder(list: readonly unknown[], notes: Notes): readonly unknown[] {
  const { text, textAt = '' } = notes.get(THE_LIST) ?? {};
  if (!text) return list;
  const places = new Map((JSON.parse(text) as string[]).map((id, place) => [id, place]));
  const getPlace = (entry: unknown) => {
    const id = getEntryId(entry);
    const { isThere, thereAt = '' } = notes.get(id) ?? {};
    return isThere && thereAt > textAt ? undefined : places.get(id);
  };
  const sorted = list
    .filter((entry) => getPlace(entry) !== undefined)
    .sort((a, b) => Number(getPlace(a)) - Number(getPlace(b)))
    .values();
  return list.map((entry) => (getPlace(entry) === undefined ? entry : sorted.next().value));
}

function findEqualEnds(before: readonly unknown[], after: readonly unknown[]) {
  const shorter = Math.min(before.length, after.length);
  let start = 0;
  while (start < shorter && isSameEntry(before[start], after[start])) start++;
  let end = 0;
  while (end < shorter - start && isSameEntry(before.at(-1 - end), after.at(-1 - end))) end++;
  return { start, end };
}

const isSameEntry = (one: unknown, other: unknown) =>
  one === other ||
  (Array.isArray(one) && Array.isArray(other) && one[0] === other[0] && one[1] === other[1]);

const byId = (entries: readonly unknown[]) =>
  new Map(entries.map((entry) => [getEntryId(entry), entry]));

/** An entry is a record with an id, a name with its value, or a text that is its own name. */
function getEntryId(entry: unknown): string {
  const id = Array.isArray(entry) ? entry[0] : (entry as { id?: unknown } | null)?.id;
  return String(id ?? '') || stringifyEntry(entry);
}

const isNewId = (id: string, now: number) => Math.abs(Number(id) - now) < NEW_MS;
