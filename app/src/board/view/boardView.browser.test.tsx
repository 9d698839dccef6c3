/*
 * Runs the view's hooks in a real browser, through two small components that print their results
 * as text. One feeds cards, a pin and a search into useBoardItems, and the other shows the column
 * count for a given window width. The tests act on the page and then read the printed text.
 */
import { useRef, useState } from 'react';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import type { BoardItem } from '../../records/card/boardItem';
import { ALL_TAB_ID } from '../../records/card/boardTabs';
import { useBoardColumns } from './useBoardColumns';
import { useBoardItems } from './useBoardItems';
import { useDebouncedValue } from './useDebouncedValue';

/**
 * The dates rise with the ids, so the newest card is the last of the list and the expected order
 * is the reverse of this one.
 */
const FIRST: BoardItem[] = ['Old news', 'New shoes', 'New hat'].map((content, day) => ({
  id: day,
  type: 'text',
  content,
  createdAt: `2026-01-0${day + 1}`,
}));
/**
 * Kept outside the component because a literal inside it would be a new object at each render.
 */
const NO_TABS: string[] = [];
const NONE = new Set<number>();

function Board() {
  const [items, setItems] = useState(FIRST);
  const [search, setSearch] = useState('');
  const { sortedItems, visibleItems, normalizedById } = useBoardItems({
    items,
    archivedTabs: NO_TABS,
    activeTab: ALL_TAB_ID,
    allTabId: ALL_TAB_ID,
    archivedPartition: null,
    filterMode: 'all',
    searchQuery: useDebouncedValue(search),
    isRandomSort: false,
    randomSeed: 0.5,
    displayLimit: 2,
    writtenIds: NONE,
  });
  // Copies the pinned card and leaves the other objects as they are, since what is read from a
  // card is kept per object.
  const pinFirst = () =>
    setItems(items.map((item) => (item.id === 0 ? { ...item, pinned: true } : item)));
  return (
    <>
      <input onChange={(event) => setSearch(event.target.value)} />
      <button type="button" onClick={pinFirst}>
        Pin
      </button>
      <output>
        {`${sortedItems.length} of ${normalizedById.size}: `}
        {visibleItems.map(({ content }) => content).join(', ')}
      </output>
    </>
  );
}

test('the board shows its first cards in order, and those that a search finds', async () => {
  await render(<Board />);
  const shown = page.getByRole('status');
  // The first number counts the cards that were found, the second all cards. Two names follow
  // because displayLimit is 2.
  await expect.element(shown).toHaveTextContent('3 of 3: New hat, New shoes');
  await page.getByRole('button', { name: 'Pin' }).click();
  await expect.element(shown).toHaveTextContent('3 of 3: Old news, New hat');
  await page.getByRole('textbox').fill('SHOES');
  // The search value is debounced, so the text changes with a delay, for which expect.element
  // retries.
  await expect.element(shown).toHaveTextContent('1 of 3: New shoes');
});

function Columns({ isFullscreen = false }) {
  const root = useRef<HTMLDivElement>(null);
  // Hidden in the large view, the element has no width of its own, so a correct count there must
  // come from the window.
  return (
    <div ref={root} style={{ width: '50vw', display: isFullscreen ? 'none' : undefined }}>
      <output>{useBoardColumns(root, isFullscreen, false)}</output>
    </div>
  );
}

test('the number of columns follows the width of the board or, in the large view, of the window', async () => {
  await page.viewport(1000, 600);
  const { rerender, container } = await render(<Columns />);
  const columns = () => container.textContent;
  // Half of 1000 pixels is 500, and (500 - 48) / 200 rounds down to 2.
  expect(columns()).toBe('2');
  await rerender(<Columns isFullscreen />);
  expect(columns()).toBe('4');
  await page.viewport(700, 600);
  // A window of 700 pixels is below the limit of 768. Polling is needed because a resize reaches
  // the component later.
  await expect.poll(columns).toBe('1');
  await rerender(<Columns />);
  await expect.poll(columns).toBe('1');
  await page.viewport(1000, 600);
  await expect.poll(columns).toBe('2');
});
