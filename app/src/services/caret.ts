type Field = HTMLElement &
  Pick<HTMLTextAreaElement, 'value' | 'selectionStart' | 'selectionEnd' | 'setSelectionRange'>;
export type Caret = { field: Field; start: number; end: number };

/** Where somebody is writing. Null if the element is no field for texts. */
export function readCaret(element: Element | null): Caret | null {
  const field = element as Field | null;
  const { selectionStart: start, selectionEnd: end } = field ?? {};
  return field && typeof start === 'number' && typeof end === 'number'
    ? { field, start, end }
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

export function putCaret({ field, start, end }: Caret) {
  field.focus({ preventScroll: true });
  field.setSelectionRange(start, end);
}
