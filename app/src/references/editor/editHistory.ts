import { mergeTexts } from '../../records/mergeTexts';
import { followCaret } from './followCaret';

export type Offsets = readonly [start: number, end: number];

/** What came from elsewhere, such as from another window, changed the entry before it, or that is the opened text. */
type Edit = { value: string; offsets: Offsets; isForeign?: boolean };

export type EditHistory = { past: readonly Edit[]; current: Edit; future: readonly Edit[] };

const MOST_ENTRIES = 100;

export function startHistory(value: string): EditHistory {
  return { past: [], current: { value, offsets: [value.length, value.length] }, future: [] };
}

/**
 * Adds an edit. Undone edits can't be redone any more once the text has changed. The letters of a word are one
 * edit, with the blank before them, or else the entries would only reach back for a sentence.
 */
export function recordEdit(history: EditHistory, edit: Edit): EditHistory {
  const { past, current } = history;
  if (edit.value === current.value) return { ...history, current: { ...current, ...edit } };
  const former = current.isForeign ? undefined : past.at(-1);
  if (former && isTyped(former, current, WORD) && isTyped(current, edit, LETTER)) {
    return { past, current: edit, future: [] };
  }
  return { past: [...past, current].slice(1 - MOST_ENTRIES), current: edit, future: [] };
}

/** An input method writes whole Chinese words, and each is an edit. */
const LETTER = /^[^\s\p{sc=Han}]$/u;
const WORD = /^\s?[^\s\p{sc=Han}]*$/u;

/** Whether the text has only got longer in front of the caret. */
function isTyped(before: Edit, { value, offsets: [caret] }: Edit, pattern: RegExp): boolean {
  const [start] = before.offsets;
  const isLonger = before.value === value.slice(0, start) + value.slice(caret);
  return isLonger && pattern.test(value.slice(start, caret));
}

/** Adds what was changed elsewhere. Undo and redo keep it, as they only change what was typed here. */
export function followEdit({ past, current, future }: EditHistory, edit: Edit): EditHistory {
  return {
    past: current.isForeign ? past : [...past, current],
    current: { ...edit, isForeign: true },
    future: future.map((undone) => mergeEdit(current, edit, undone)),
  };
}

export function undoEdit({ past, current, future }: EditHistory): EditHistory | null {
  const previous = past.at(-1);
  if (!previous) return null;
  const rest = past.slice(0, -1);
  if (!current.isForeign) return { past: rest, current: previous, future: [current, ...future] };
  // The change from elsewhere moves in front of the edit that is undone.
  const former = rest.at(-1);
  if (!former) return null;
  return {
    past: former.isForeign ? rest.slice(0, -1) : rest,
    current: { ...mergeEdit(previous, current, former), isForeign: true },
    future: [{ ...current, isForeign: false }, ...future],
  };
}

function mergeEdit(before: Edit, after: Edit, { value, offsets: [start, end] }: Edit): Edit {
  const merged = mergeTexts(before.value, after.value, value);
  const follow = (offset: number) => followCaret(value, merged, offset, true);
  return { value: merged, offsets: [follow(start), follow(end)] };
}

export function redoEdit({ past, current, future }: EditHistory): EditHistory | null {
  const [next, ...rest] = future;
  return next ? { past: [...past, current], current: next, future: rest } : null;
}
