/*
 * Checks the pure functions of the card without React: dealing, then lighting, unlighting and
 * archiving tiles. Fixed times and a fixed random source make the results exact.
 */
import { expect, test } from 'vitest';
import type { EnergyItem } from '../../../records/energy/energyMenu';
import {
  type BingoCard,
  bingoCellsToArchivedTasks,
  createBingoCard,
  getCompletedBingoLines,
  toggleTile,
} from './bingoCard';

const getTitle = ({ title }: EnergyItem) => title;
const action = (id: number, category: string, title = `Action ${id}`): EnergyItem => ({
  id,
  title,
  icon: 'Star',
  color: '',
  category,
});

test('a card has nine different actions, and some from each section', () => {
  // Eleven usable actions: the padded title equals that of action 1 once trimmed, and the blank
  // one is skipped.
  const menu = [
    ...[1, 2, 3, 4, 5, 6, 7, 8].map((id) => action(id, 'large')),
    ...[9, 10].map((id) => action(id, 'small')),
    action(11, 'single'),
    action(12, 'large', ' Action 1 '),
    action(13, 'large', '  '),
  ];
  // Only eight of these actions are different.
  expect(createBingoCard({ items: menu.slice(4) }, getTitle)).toBeNull();

  // The first round draws one action from each section, the second one large and one small, and
  // then just the large section is left. That gives six large actions and three others.
  const cells = createBingoCard({ items: menu }, getTitle)?.cells ?? [];
  expect(new Set(cells.map(getTitle)).size).toBe(9);
  expect(cells.filter(({ category }) => category !== 'large')).toHaveLength(3);
  const isFirst = () => 0;
  // Compares the cells alone, because each card gets a new id.
  const deal = () => createBingoCard({ items: menu }, getTitle, isFirst)?.cells;
  expect(deal()).toEqual(deal());
});

test('a tile is archived once, with the time at which it was lit', () => {
  const cells = [1, 2, 3, 4, 5, 6, 7, 8, 9].map((id) => action(id, 'any'));
  // Tile 8 counts as archived from the start, so it is missing from the tasks at the end.
  let card: BingoCard = { cardId: 'c', cells, completed: [], completionTimes: {}, saved: [8] };
  for (const tile of [8, 4, 0, 2]) card = toggleTile(card, tile, `time ${tile}`);
  expect(getCompletedBingoLines(card.completed)).toEqual([[0, 4, 8]]);

  card = toggleTile(card, 4, 'later');
  expect(getCompletedBingoLines(card.completed)).toEqual([]);
  expect(card.completionTimes).not.toHaveProperty('4');
  const menu = { id: 'a', type: 'custom', title: '', categories: [], items: cells } as const;
  expect(bingoCellsToArchivedTasks(card, menu, getTitle, 'now')).toMatchObject([
    { id: 'bingo-c-0', text: 'Action 1', completedAt: 'time 0', archivedAt: 'time 0' },
    { id: 'bingo-c-2', text: 'Action 3', completedAt: 'time 2', updatedAt: 'now' },
  ]);
});
