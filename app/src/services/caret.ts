import { flushSync } from 'react-dom';

type Field = HTMLElement &
  Pick<HTMLTextAreaElement, 'value' | 'selectionStart' | 'selectionEnd' | 'setSelectionRange'>;
export type Caret = {
  field: Field;
  text: string;
  start: number;
  end: number;
  /** Selects the record to which the text belongs: a task, then its step. Empty for a new record. */
  rows: readonly string[];
};

/** Where somebody is writing. Null if the element is no field for texts. */
export function readCaret(element: Element | null): Caret | null {
  const field = element as Field | null;
  const { selectionStart: start, selectionEnd: end } = field ?? {};
  return field && typeof start === 'number' && typeof end === 'number'
    ? { field, text: field.value, start, end, rows: listRows(field) }
    : null;
}

function listRows(element: Element): string[] {
  const row = element.parentElement?.closest<HTMLElement>('[data-record-id]');
  const selector = `[data-record-id="${CSS.escape(row?.dataset.recordId ?? '')}"]`;
  return row ? [...listRows(row), selector] : [];
}

/**
 * The field in which the user was writing, or the one that has taken its place in `view`. The editor of a record
 * closes as soon as it loses the focus, and is opened again by the buttons that are there for the keyboard.
 */
export function findField(view: Element, { field: written, rows }: Caret): Field | undefined {
  if (view.contains(written)) return written;
  if (!rows.length) {
    const named = view.querySelectorAll<Field>('[aria-label]:not([data-record-id] *)');
    return [...named].find((field) => field.ariaLabel === written.ariaLabel && readCaret(field));
  }
  const editor = `[data-board-mention="${written.dataset.boardMention}"]`;
  let row: Element | null = view;
  for (const selector of rows) {
    row = row?.querySelector(selector) ?? null;
    const start = findStart(row);
    if (start?.ariaExpanded === 'false') flushSync(() => start.click());
  }
  if (!row?.querySelector(editor)) flushSync(() => findStart(row)?.click());
  return row?.querySelector<Field>(editor) ?? undefined;
}

const findStart = (row: Element | null) =>
  row?.querySelector<HTMLElement>('[data-row-start]:not([inert] *)');

export function putCaret({ field, text, start, end }: Omit<Caret, 'rows'>) {
  field.focus({ preventScroll: true });
  const before = text.slice(0, start);
  if (field.value.startsWith(before)) return field.setSelectionRange(start, end);
  // If the text was stored meanwhile, its date has moved to the end, and a space after the last word is gone.
  const [word = ''] = before.match(/\S+(?=\s*$)/) ?? [];
  const found = field.value.lastIndexOf(word);
  const place = found < 0 ? field.value.length : found + word.length;
  field.setSelectionRange(place, place);
  if (found >= 0 && /\s$/.test(before)) document.execCommand('insertText', false, ' ');
}
