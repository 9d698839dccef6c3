type Field = HTMLElement &
  Pick<HTMLTextAreaElement, 'value' | 'selectionStart' | 'selectionEnd' | 'setSelectionRange'>;
export type Caret = { field: Field; text: string; start: number; end: number };

/** Where somebody is writing. Null if the element is no field for texts. */
export function readCaret(element: Element | null): Caret | null {
  const field = element as Field | null;
  const { selectionStart: start, selectionEnd: end } = field ?? {};
  return field && typeof start === 'number' && typeof end === 'number'
    ? { field, text: field.value, start, end }
    : null;
}

/**
 * The field in which the user was writing, or the one that has taken its place in `view`. Each row of a list has
 * fields of the same name, so only those outside of rows are looked up by it.
 */
export function findField(view: Element | null | undefined, written: Field): Field | undefined {
  if (view?.contains(written)) return written;
  if (written.closest('li')) return;
  const named = [...(view?.querySelectorAll<Field>('[aria-label]:not(li *, article *)') ?? [])];
  return named.find((field) => field.ariaLabel === written.ariaLabel && readCaret(field));
}

export function putCaret({ field, text, start, end }: Caret) {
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
