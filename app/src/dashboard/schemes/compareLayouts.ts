import type { Layout } from '../../records/layout/layoutItems';
import { sortCards } from '../layout/cardOrder';

/** Whether both layouts look the same to the user. The order of hidden cards doesn't matter. */
export function isSameLayout(left: Layout, right: Layout): boolean {
  return describeLook(left) === describeLook(right);
}

/** Whether all stored fields of the cards are equal. */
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
