export type Offsets = readonly [start: number, end: number];

type Edit = { value: string; offsets: Offsets };

export type EditHistory = { past: readonly Edit[]; current: Edit; future: readonly Edit[] };

const MOST_ENTRIES = 100;

export function startHistory(value: string): EditHistory {
  return { past: [], current: { value, offsets: [value.length, value.length] }, future: [] };
}

/**
 * Adds an edit. Undone edits can't be redone any more once the text has changed. The letters of a word are one
 * edit, or else the entries would only reach back for a sentence.
 */
export function recordEdit(history: EditHistory, edit: Edit): EditHistory {
  const { past, current } = history;
  if (edit.value === current.value) return { ...history, current: edit };
  const [former] = past.slice(-1);
  if (former && isNextLetter(former, current) && isNextLetter(current, edit)) {
    return { past, current: edit, future: [] };
  }
  return { past: [...past, current].slice(1 - MOST_ENTRIES), current: edit, future: [] };
}

/** Whether the text has only got longer in front of the caret, within a word. */
function isNextLetter(before: Edit, { value, offsets: [caret] }: Edit): boolean {
  const [start] = before.offsets;
  const typed = value.slice(start, caret);
  return /^\S+$/.test(typed) && before.value === value.slice(0, start) + value.slice(caret);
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
