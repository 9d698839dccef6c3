/** Moves the focus to the next row of a list, before the row with `element` is removed. */
export function focusNeighbour(element: Element | null) {
  const row = element?.closest('li');
  const rows = [
    row?.nextElementSibling,
    row?.previousElementSibling,
    row?.parentElement?.closest('li'),
  ];
  const buttons = rows.map((near) => near?.querySelector('button'));
  buttons.find(Boolean)?.focus({ preventScroll: true });
}
