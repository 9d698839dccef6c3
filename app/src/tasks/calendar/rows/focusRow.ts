/** Focuses the main button of a row, not its check box. */
export function focusRow(row: Element | null | undefined) {
  row?.querySelector<HTMLElement>('button:not([role=checkbox])')?.focus();
}
