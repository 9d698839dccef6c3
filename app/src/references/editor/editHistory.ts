export type Offsets = readonly [start: number, end: number];

type Edit = { value: string; offsets: Offsets };

export type EditHistory = { past: readonly Edit[]; current: Edit; future: readonly Edit[] };

const MOST_ENTRIES = 100;

export function startHistory(value: string): EditHistory {
  return { past: [], current: { value, offsets: [value.length, value.length] }, future: [] };
}

/** Adds an edit. Undone edits can't be redone any more once the text has changed. */
export function recordEdit(history: EditHistory, edit: Edit): EditHistory {
  const { past, current } = history;
  if (edit.value === current.value) return { ...history, current: edit };
  return { past: [...past, current].slice(1 - MOST_ENTRIES), current: edit, future: [] };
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
