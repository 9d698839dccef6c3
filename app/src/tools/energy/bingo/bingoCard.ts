import type { EnergyItem, EnergyMenu } from '../../../records/energy/energyMenu';
import type { Task } from '../../../records/task/task';
import { createUuid } from '../../../utils/createUuid';

/** A tile is identified by its index in `cells`, row by row. */
export type BingoCard = {
  cardId: string;
  /** Copies of the menu's actions, so that later changes of the menu leave the card as it is. */
  cells: readonly EnergyItem[];
  /** The lit tiles in the order in which they were lit, and the time of each. */
  completed: readonly number[];
  completionTimes: Readonly<Record<number, string>>;
  /** The tiles that are archived already. A tile that is switched off again stays in this list. */
  saved: readonly number[];
};

export const BINGO_SIZE = 9;

const BINGO_LINES = [
  [0, 1, 2],
  [3, 4, 5],
  [6, 7, 8],
  [0, 3, 6],
  [1, 4, 7],
  [2, 5, 8],
  [0, 4, 8],
  [2, 4, 6],
] as const;

/** The actions that a card can use. Of several with the same title, only the first counts. */
export function getDistinctItems(
  items: readonly EnergyItem[],
  getTitle: (item: EnergyItem) => string,
): EnergyItem[] {
  const byTitle = new Map<string, EnergyItem>();
  for (const item of items) {
    const title = getTitle(item).trim();
    if (title && !byTitle.has(title)) byTitle.set(title, { ...item, title });
  }
  return [...byTitle.values()];
}

/**
 * Draws nine different actions, from each block in turn, so that a card has some of every kind.
 * Null if there are too few.
 */
export function createBingoCard(
  menu: Pick<EnergyMenu, 'items'>,
  getTitle: (item: EnergyItem) => string,
  random: () => number = Math.random,
): BingoCard | null {
  const items = getDistinctItems(menu.items, getTitle);
  if (items.length < BINGO_SIZE) return null;
  const blocks = [...new Set(items.map(({ category }) => category))];
  const shuffled = blocks.map((block) =>
    shuffleWith(
      items.filter(({ category }) => category === block),
      random,
    ),
  );
  const piles = shuffleWith(shuffled, random);
  const drawn: EnergyItem[] = [];
  while (drawn.length < BINGO_SIZE) drawn.push(...piles.flatMap((pile) => pile.pop() ?? []));
  return {
    cardId: newBingoCardId(),
    cells: shuffleWith(drawn.slice(0, BINGO_SIZE), random),
    completed: [],
    completionTimes: {},
    saved: [],
  };
}

export const newBingoCardId = createUuid;

export function getCompletedBingoLines(completed: readonly number[] = []) {
  return BINGO_LINES.filter((line) => line.every((tile) => completed.includes(tile)));
}

export function toggleTile(card: BingoCard, tile: number, now: string): BingoCard {
  const { [tile]: _, ...completionTimes } = card.completionTimes;
  return card.completed.includes(tile)
    ? { ...card, completed: card.completed.filter((lit) => lit !== tile), completionTimes }
    : {
        ...card,
        completed: [...card.completed, tile],
        completionTimes: { ...completionTimes, [tile]: now },
      };
}

export function getUnsavedTiles({ completed, saved }: BingoCard): number[] {
  return completed.filter((tile) => !saved.includes(tile));
}

/** The lit tiles as tasks for the archive, without those it has. By the ids it recognises repeats. */
export function bingoCellsToArchivedTasks(
  card: BingoCard,
  menu: EnergyMenu,
  getSavedTitle: (item: EnergyItem, menu: EnergyMenu) => string,
  now = new Date().toISOString(),
): Task[] {
  return getUnsavedTiles(card).map((tile) => {
    const item = card.cells[tile] as EnergyItem;
    const completedAt = card.completionTimes[tile] ?? now;
    return {
      id: `bingo-${card.cardId}-${tile}`,
      text: getSavedTitle(item, menu),
      done: true,
      subtasks: [],
      completedAt,
      archivedAt: completedAt,
      updatedAt: now,
      source: 'energy-bingo',
      rotation: 0,
      sizeClass: 'text-sm',
      colorClass: item.color || PLAIN_COLOR,
    };
  });
}

const PLAIN_COLOR = 'bg-emerald-50 text-emerald-700 dark:bg-emerald-900/30 dark:text-emerald-200';

export function shuffleWith<Item>(list: readonly Item[], random: () => number): Item[] {
  const shuffled = [...list];
  for (let last = shuffled.length - 1; last > 0; last -= 1) {
    const other = Math.floor(random() * (last + 1));
    [shuffled[last], shuffled[other]] = [shuffled[other] as Item, shuffled[last] as Item];
  }
  return shuffled;
}
