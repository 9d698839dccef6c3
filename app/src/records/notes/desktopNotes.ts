import { isRecord } from '../../utils/isRecord';
import { anId, aShownText, readFields } from '../read/readFields';
import type { ReferenceTarget } from '../reference/referenceLinks';
import { MARKDOWN_LINK } from '../reference/referenceText';

export const NOTES_KEY = 'nefo-desktop-notes-v1';

const NOTE_COUNT = 7;

export type DesktopNote = {
  /** That of its slot: when two windows write at once, each note is put together by itself. */
  id: number;
  text: string;
  /** Both are of older versions. Links now stand in the text. */
  reference: ReferenceTarget | null;
  references?: readonly ReferenceTarget[];
};

/** What has changed in some of the notes, by their slots. */
export type NoteChanges = Readonly<Record<number, Partial<DesktopNote>>>;

/** There are always seven. Each stands in the slot of its place. */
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

/** Changes that could not be stored, and the notes from which they were made. */
export type NoteDraft = { changes: NoteChanges; basis: readonly DesktopNote[] };

/** Where a note was written elsewhere meanwhile, it keeps both texts. */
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

/** The whole text, with the links that an older version kept beside it. */
export function getNoteText(
  note: DesktopNote,
  toLink: (reference: ReferenceTarget) => string,
): string {
  const links = getLegacyReferences(note).map((reference) => toLink(reference));
  return links.length ? [...links, note.text].filter(Boolean).join('\n\n') : note.text;
}

export function getLegacyReferences({ reference, references }: DesktopNote): ReferenceTarget[] {
  const entries: unknown[] = [reference, ...(Array.isArray(references) ? references : [])];
  // Some were stored with the number of their task or card.
  return entries
    .filter(isReference)
    .map(({ kind, sourceId }) => ({ kind, sourceId: String(sourceId) }));
}

/** Whether a change takes away what one may not have meant to: the whole text, or a link. */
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
