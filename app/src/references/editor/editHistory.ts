export type Offsets = readonly [start: number, end: number];

type Edit = { value: string; offsets: Offsets };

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
  if (edit.value === current.value) return { ...history, current: edit };
  const [former] = past.slice(-1);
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

export function undoEdit({ past, current, future }: EditHistory): EditHistory | null {
  const previous = past.at(-1);
  return previous
    ? { past: past.slice(0, -1), current: previous, future: [current, ...future] }
    : null;
}

export function redoEdit({ past, current, future }: EditHistory): EditHistory | null {
  const [next, ...rest] = future;
  return next ? { past: [...past, current], current: next, future: rest } : null;
}
