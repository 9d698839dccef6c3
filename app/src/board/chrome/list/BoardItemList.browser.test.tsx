import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import type { BoardItem } from '../../../records/card/boardItem';
import { createItems, TestBoard } from '../TestBoard';
import { BoardEmptyState } from './BoardEmptyState';

/** The numbers of the cards in each column. */
function readColumns(root: ParentNode = document): string[] {
  const columns = new Map<number, string>();
  for (const card of root.querySelectorAll('article')) {
    const left = Math.round(card.getBoundingClientRect().left);
    columns.set(left, `${columns.get(left) ?? ''}${card.textContent?.replace('Card ', '')}`);
  }
  return [...columns.values()];
}

test.each<[string, { columns: number; maxAllowedColumns: number }, string[]]>([
  ['one column', { columns: 1, maxAllowedColumns: 4 }, ['12345']],
  ['two columns', { columns: 2, maxAllowedColumns: 4 }, ['135', '24']],
  ['no more columns than fit', { columns: 4, maxAllowedColumns: 2 }, ['135', '24']],
])('%s', async (_rule, columns, expected) => {
  await render(<TestBoard {...columns} />);
  expect(readColumns()).toEqual(expected);
});

test('while the large view is open, only it holds the cards', async () => {
  await render(<TestBoard columns={1} />);
  await page.getByRole('button', { name: 'Board', exact: true }).click();
  const large = document.querySelector('[data-board-fullscreen]') as Element;
  expect(readColumns(large)).toEqual(['14', '25', '3']);
  expect(document.querySelectorAll('article')).toHaveLength(5);
  await page.getByRole('button', { name: 'Board', exact: true }).click();
  expect(readColumns()).toEqual(['12345']);
});

test('a new card renders none of the others again', async () => {
  const [first, ...others] = createItems(40);
  const { rerender } = await render(<TestBoard columns={1} items={others} />);
  const cards = [...document.querySelectorAll('article')];
  await rerender(<TestBoard columns={1} items={[first as BoardItem, ...others]} />);
  expect([...document.querySelectorAll('article')].slice(1)).toEqual(cards);
  expect(cards.every((card) => card.isConnected)).toBe(true);
});

test('writing, searching and opening menus render no card again', async () => {
  const renderItem = vi.fn(({ id }: { id: unknown }) => <article key={`${id}`}>{`${id}`}</article>);
  await render(<TestBoard items={createItems(3)} renderItem={renderItem} />);
  renderItem.mockClear();
  await page.getByRole('textbox', { name: /Enter to send/ }).click();
  await userEvent.keyboard('tea');
  await page.getByRole('textbox', { name: /Search/ }).click();
  await userEvent.keyboard('tea');
  await page.getByRole('button', { name: 'More' }).click();
  expect(renderItem).not.toHaveBeenCalled();
});

test.each([
  ['a search', { searchQuery: 'tea', archived: true }, 'No matches found.'],
  ['the archive', { searchQuery: '', archived: true }, 'No archived content'],
  ['a tab', { searchQuery: '' }, 'Drag or paste to play instantly'],
])('%s without cards says why', async (_view, props, text) => {
  await render(<BoardEmptyState {...props} />);
  await expect.element(page.getByText(text)).toBeVisible();
  const kinds = page.getByRole('list', { name: 'Content you can add' }).getByRole('listitem');
  expect(kinds.elements()).toHaveLength(text.startsWith('Drag') ? 7 : 0);
});
