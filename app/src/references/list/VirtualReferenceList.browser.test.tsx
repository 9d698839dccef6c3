/*
 * Checks in a browser which rows the virtual list renders, how it scrolls and where the focus
 * goes. The expected numbers follow from rows of 44 px, a height limit of 288 px and four spare
 * rows on either side. The tests share one row renderer and locators that look up the list anew at
 * each use.
 */
import type { ReactNode } from 'react';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import type { ReferenceTarget } from '../../records/reference/referenceLinks';
import { VirtualReferenceList, type VirtualReferenceListHandle } from './VirtualReferenceList';

const candidates = (count: number, kind: 'board' | 'task' = 'board') =>
  Array.from({ length: count }, (_, index): ReferenceTarget => ({ kind, sourceId: `${index}` }));

const row = ({ kind, sourceId }: ReferenceTarget): ReactNode => (
  <button type="button">{`${kind} ${sourceId}`}</button>
);

const list = page.getByTestId('list');
const button = (name: string) => page.getByRole('button', { name, exact: true });
/**
 * Reads the index back from the row's text, so `board 12` gives 12. The order is that of the
 * document.
 */
const renderedRows = () =>
  [...list.element().querySelectorAll('[data-virtual-index]')].map(({ textContent }) =>
    Number(textContent?.split(' ')[1]),
  );
/**
 * `to` is exclusive: `range(496, 511)` ends with 510.
 */
const range = (from: number, to: number) =>
  Array.from({ length: to - from }, (_, index) => from + index);

// Three rows need 3 × 44 = 132 px. Of 1000 rows, 288 px show parts of seven, and four spare ones
// below make 11; there are none above the first.
test.each([
  [0, 0, 0],
  [3, 132, 3],
  [1000, 288, 11],
])('%i rows are %i px high, and %i of them exist', async (count, height, existing) => {
  await render(
    <VirtualReferenceList items={candidates(count)} data-testid="list">
      {row}
    </VirtualReferenceList>,
  );
  const area = list.element();
  expect(area.clientHeight).toBe(height);
  expect(area.scrollHeight).toBe(count * 44);
  expect(renderedRows()).toEqual(range(0, existing));
});

test('the arrow and page keys reach every row, even one that wasn’t rendered yet', async () => {
  let handle: VirtualReferenceListHandle | null = null;
  await render(
    <VirtualReferenceList
      items={candidates(1000)}
      data-testid="list"
      ref={(current) => {
        handle = current;
      }}
    >
      {row}
    </VirtualReferenceList>,
  );
  // The cast is needed because TypeScript doesn't follow the assignment in the ref callback and
  // still takes `handle` for null.
  (handle as VirtualReferenceListHandle | null)?.focusIndex(1);
  await expect.element(button('board 1')).toHaveFocus();
  // A step to before the first row is ignored, so PageUp on row 1 stays there. A step past the end
  // is cut to the last row: 999 + 4 gives 999.
  for (const [key, focused] of [
    ['PageUp', 1],
    ['ArrowUp', 0],
    ['ArrowUp', 0],
    ['PageDown', 4],
    ['End', 999],
    ['PageDown', 999],
    ['PageUp', 995],
    ['Home', 0],
  ] as const) {
    await userEvent.keyboard(`{${key}}`);
    await expect.element(button(`board ${focused}`)).toHaveFocus();
  }

  // The row with the focus stays rendered when it is scrolled out of sight.
  list.element().scrollTo({ top: 44 * 500 });
  // The offset 22000 puts row 500 at the top, and the view ends within row 506. Four spare rows on
  // each side give 496 to 510, and row 0 is added for its focus.
  await expect.poll(renderedRows).toEqual([0, ...range(496, 511)]);
  await expect.element(button('board 0')).toHaveFocus();
});

test('the active row is scrolled into view, and a new list starts at its top', async () => {
  const picker = (items: ReferenceTarget[], activeIndex: number) => (
    <VirtualReferenceList items={items} activeIndex={activeIndex} data-testid="list">
      {row}
    </VirtualReferenceList>
  );
  const items = candidates(1000);
  const { rerender } = await render(picker(items, 0));
  await rerender(picker(items, 100));
  // Row 100 ends at 101 × 44 = 4444 px, so 4156 is the smallest offset that shows all of it.
  expect(list.element().scrollTop).toBe(101 * 44 - 288);
  expect(renderedRows()).toEqual(range(90, 105));

  // Row 1 already fits in the view at offset 0, so making it active must not scroll. It must not
  // take the focus either.
  await rerender(picker(candidates(1000, 'task'), 1));
  expect(list.element().scrollTop).toBe(0);
  expect(renderedRows()).toEqual(range(0, 11));
  await expect.element(button('task 0')).toBeVisible();
  expect(document.activeElement).toBe(document.body);
});
