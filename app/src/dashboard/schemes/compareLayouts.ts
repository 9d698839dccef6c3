import type { Layout } from '../../records/layout/layoutItems';
import { sortCards } from '../layout/cardOrder';

/** Whether a user would see the same dashboard: hidden cards may wait in any order. */
export function isSameLayout(left: Layout, right: Layout): boolean {
  return describeLook(left) === describeLook(right);
}

/** Whether all that is stored of the cards agrees. */
export function isEqualLayout(left: Layout, right: Layout): boolean {
  return describeRecords(left) === describeRecords(right);
}

function describeLook(layout: Layout): string {
  const cards = layout.map(({ id, visible, colSpan, rowSpan, zenVisible }) =>
    [id, Boolean(visible), colSpan, rowSpan, Boolean(zenVisible)].join(),
  );
  const shown = sortCards(layout).filter(({ visible }) => visible);
  return [...cards.sort(), ...shown.map(({ id }) => id)].join();
}

function describeRecords(layout: Layout): string {
  const cards = layout.map(({ id, visible, colSpan, rowSpan, order, zenVisible }) =>
    [id, visible, colSpan, rowSpan, order, zenVisible].join(),
  );
  return cards.sort().join();
}
