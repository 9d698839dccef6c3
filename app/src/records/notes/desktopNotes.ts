import { isRecord } from '../../utils/isRecord';
import { anId, aShownText, readFields } from '../read/readFields';
import type { ReferenceTarget } from '../reference/referenceLinks';
import { MARKDOWN_LINK } from '../reference/referenceText';

export const NOTES_KEY = 'nefo-desktop-notes-v1';

const NOTE_COUNT = 7;

export type DesktopNote = {
  /**
   * The number of the note's slot. By this id, the changes that two windows make at the same time are
   * merged note by note.
   */
  id: number;
  text: string;
  /** Only older versions stored these two. Now the links are part of the text. */
  reference: ReferenceTarget | null;
  references?: readonly ReferenceTarget[];
};

/** Changes of some notes, by their slots. */
export type NoteChanges = Readonly<Record<number, Partial<DesktopNote>>>;

/** Reads the notes. There are always at least seven, and the id of each is its place in the list. */
export function readDesktopNotes(stored: unknown): readonly DesktopNote[] {
  const given: readonly unknown[] = Array.isArray(stored) ? stored : [];
  const count = Math.max(NOTE_COUNT, given.length);
  const notes = Array.from({ length: count }, (_, slot) => readNote(given[slot], slot));
  const isSound = given.length === count && notes.every((note, slot) => note === given[slot]);
  return isSound ? (given as readonly DesktopNote[]) : notes;
}

export function changeNotes(
  notes: readonly DesktopNote[],
  changes: NoteChanges,
): readonly DesktopNote[] {
  return notes.map((note, slot) => (changes[slot] ? { ...note, ...changes[slot] } : note));
}

/** Changes that couldn't be stored, and the notes as they were before. */
export type NoteDraft = { changes: NoteChanges; basis: readonly DesktopNote[] };

/**
 * The changes to make now that storing is possible again. If a note was changed elsewhere meanwhile, it
 * gets both texts.
 */
export function recoverChanges(
  notes: readonly DesktopNote[],
  { changes, basis }: NoteDraft,
): NoteChanges {
  const recovered = notes.flatMap(({ text }, slot) => {
    const change = changes[slot];
    if (!change || change.text === text) return [];
    const isUntouched = text === basis[slot]?.text;
    return [[slot, isUntouched ? change : { text: `${text}\n\n${change.text}` }]];
  });
  return Object.fromEntries(recovered);
}

/** The text of a note with the links that older versions stored beside it. */
export function getNoteText(
  note: DesktopNote,
  toLink: (reference: ReferenceTarget) => string,
): string {
  const links = getLegacyReferences(note).map((reference) => toLink(reference));
  return links.length ? [...links, note.text].filter(Boolean).join('\n\n') : note.text;
}

export function getLegacyReferences({ reference, references }: DesktopNote): ReferenceTarget[] {
  const entries: unknown[] = [reference, ...(Array.isArray(references) ? references : [])];
  // Some ids were stored as numbers.
  return entries
    .filter(isReference)
    .map(({ kind, sourceId }) => ({ kind, sourceId: String(sourceId) }));
}

/** Whether a change deletes the whole text or a link, which the user may not have intended. */
export function losesWords(before: string, after: string): boolean {
  if (!before || before === after) return false;
  const left = new Set(after.match(MARKDOWN_LINK));
  return !after || (before.match(MARKDOWN_LINK) ?? []).some((link) => !left.has(link));
}

function readNote(stored: unknown, slot: number): DesktopNote {
  const note = isRecord(stored) ? readFields<DesktopNote>(stored, { text: aShownText }) : null;
  if (note?.id === slot && note.text !== undefined) return note;
  const text = note ? note.text : typeof stored === 'string' ? stored : '';
  return { reference: null, ...note, id: slot, text: text ?? '' };
}

function isReference(entry: unknown): entry is ReferenceTarget {
  if (!isRecord(entry)) return false;
  const { kind, sourceId } = entry;
  return (kind === 'board' || kind === 'task') && anId(sourceId) !== undefined;
}
