/** Keeps the focus in the list while the row that holds it goes away. */
export function focusNeighbour(element: Element | null) {
  const row = element?.closest('li');
  const neighbour = row?.nextElementSibling ?? row?.previousElementSibling;
  const target = neighbour ?? row?.parentElement?.closest('li');
  target?.querySelector('button')?.focus({ preventScroll: true });
}
