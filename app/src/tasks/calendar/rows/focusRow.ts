/** The keyboard goes on with what the row itself does, not with its check box. */
export function focusRow(row: Element | null | undefined) {
  row?.querySelector<HTMLElement>('button:not([role=checkbox])')?.focus();
}
