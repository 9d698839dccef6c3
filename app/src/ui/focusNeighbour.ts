/** Keeps the focus in the list while the row that holds it goes away. */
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
