/*
 * Checks the card lists in a real browser, since columns and visibility depend on actual layout.
 * Most tests fill the storage with `storeBoard`, render the whole `TestBoard` and then read the
 * columns back from the positions of the cards. One test counts renders through a spied date
 * formatter, and another renders `BoardEmptyState` alone to compare its messages. Reads of the
 * layout are polled, because the cards may appear only after the first render.
 */
import type { ComponentProps } from 'react';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import type { BoardItem } from '../../../records/card/boardItem';
import { listenForDataTab } from '../../../services/openDataTab';
import { setStoredItems } from '../../../storage/board/storedItems';
import { formatShortDateTime } from '../../../utils/dateUtils';
import { createCards, storeBoard, TestBoard } from '../../TestBoard';
import { BoardEmptyState } from './BoardEmptyState';

// With `spy`, the real functions still run and their calls are recorded, so the cards show proper
// dates while the renders are counted.
vi.mock(import('../../../utils/dateUtils'), { spy: true });

// The number of columns that fit depends on the width, so each test starts from the same window.
beforeEach(() => page.viewport(1280, 800));

/** The numbers of the cards in each column. */
function readColumns(root: ParentNode = document): string[] {
  // Cards with the same rounded left edge form one column, and their numbers are joined in
  // document order. The map keeps the order in which edges are first met, so the columns come out
  // from left to right.
  const columns = new Map<number, string>();
  for (const card of root.querySelectorAll('article')) {
    const left = Math.round(card.getBoundingClientRect().left);
    // Reads a single digit, so the cards of a test need numbers below 10.
    const [, number] = /Card (\d)/.exec(card.textContent ?? '') ?? [];
    columns.set(left, `${columns.get(left) ?? ''}${number}`);
  }
  return [...columns.values()];
}

// Cards are dealt out in turn: with two columns, 1, 3 and 5 go to the first, 2 and 4 to the
// second. Asking for four gives the same result, because the list takes the smaller of the wanted
// and the allowed number.
test.each<[string, number, string[]]>([
  ['one column', 1, ['12345']],
  ['two columns', 2, ['135', '24']],
  ['no more columns than fit', 4, ['135', '24']],
])('%s', async (_rule, columns, expected) => {
  storeBoard({ columns });
  await render(<TestBoard />);
  await expect.poll(readColumns).toEqual(expected);
});

test('while the large view is open, only it holds the cards', async () => {
  storeBoard({});
  await render(<TestBoard />);
  await expect.poll(readColumns).toEqual(['12345']);
  await page.getByRole('button', { name: 'Board', exact: true }).click();
  const large = document.querySelector('[data-board-fullscreen]') as Element;
  // Three columns here, dealt in turn: 1 and 4, 2 and 5, then 3. The total of five articles below
  // proves that the normal list has let go of its copies.
  await expect.poll(() => readColumns(large)).toEqual(['14', '25', '3']);
  expect(document.querySelectorAll('article')).toHaveLength(5);
  await page.getByRole('button', { name: 'Board', exact: true }).click();
  await expect.poll(readColumns).toEqual(['12345']);
});

test('only the cards that look different now are rendered again', async () => {
  storeBoard({});
  await render(<TestBoard />);
  await expect.poll(readColumns).toEqual(['12345']);
  // These elements are kept to check at the end that the old cards were never replaced by new
  // elements.
  const cards = [...document.querySelectorAll('article')];
  // Each card formats its date whenever it is rendered.
  const countRendered = async (act: () => unknown) => {
    // Forgets earlier calls, so that only renders caused by `act` count.
    vi.mocked(formatShortDateTime).mockClear();
    await act();
    // The first argument identifies the card. The set counts a card once even if it renders
    // several times, but cards with equal dates would merge into one.
    const dates = vi.mocked(formatShortDateTime).mock.calls.map(([date]) => date);
    return new Set(dates).size;
  };
  const write = async (field: string) => {
    await page.getByRole('textbox', { name: field }).click();
    await userEvent.keyboard('card');
  };
  const menu = page.getByRole('button', { name: 'More' });
  expect(await countRendered(() => write('Enter to send'))).toBe(0);
  expect(await countRendered(() => write('Search'))).toBe(0);
  expect(await countRendered(() => menu.first().click())).toBe(0);
  await userEvent.keyboard('{Escape}');

  // The double click stays outside the count, because opening the card renders it as well. Only
  // the typing is measured.
  await page.getByText('Card 2').dblClick();
  expect(await countRendered(() => userEvent.keyboard('more'))).toBe(1);
  await userEvent.keyboard('{Escape}');
  await menu.nth(3).click();
  const pin = page.getByRole('menuitem', { name: 'Pin' });
  expect(await countRendered(() => pin.click())).toBe(1);

  const [added] = createCards(1);
  // The new card goes in front and moves all others by one place. Only it may render, which holds
  // because groups are counted from the last card and compared item by item.
  const add = () => setStoredItems((items) => [{ ...added, id: 9 } as BoardItem, ...items]);
  expect(await countRendered(add)).toBe(1);
  expect(cards.every((card) => card.isConnected)).toBe(true);
});

// The first row sets both a search and the archive, to prove that the search decides the message.
test.each<[string, Partial<ComponentProps<typeof BoardEmptyState>>, string]>([
  ['a search', { searchQuery: 'tea', archived: true }, '“tea”'],
  ['a kind', { filterMode: 'image' }, 'Filter: Images'],
  ['the archive', { archived: true }, 'No archived content'],
  ['a tab', {}, 'Drag or paste to play instantly'],
])('%s without cards says why', async (_view, props, text) => {
  await render(<BoardEmptyState searchQuery="" filterMode="all" showAll={() => {}} {...props} />);
  await expect.element(page.getByText(text)).toBeVisible();
  const kinds = page.getByRole('list', { name: 'Content you can add' }).getByRole('listitem');
  // Only the guide for an empty tab lists the kinds, seven of them. The other views must show
  // none.
  expect(kinds.elements()).toHaveLength(text.startsWith('Drag') ? 7 : 0);
});

test('whoever has deleted the last card finds the way to the trash', async () => {
  const show = vi.fn();
  // What `listenForDataTab` returns is handed over as the cleanup, so the listener doesn't outlive
  // this test.
  onTestFinished(listenForDataTab(show));
  storeBoard({ cards: createCards(1) });
  await render(<TestBoard />);
  await page.getByRole('button', { name: 'More' }).nth(1).click();
  await page.getByRole('menuitem', { name: 'Delete' }).click();
  await page.getByRole('button', { name: 'Trash Bin' }).click();
  expect(show).toHaveBeenCalledWith('trash');
});
