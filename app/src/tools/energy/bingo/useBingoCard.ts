import { useEffect, useEffectEvent } from 'react';
import { useStickyState } from '../../../hooks/useStickyState';
import {
  type EnergyItem,
  type EnergyMenu,
  readEnergyEntry,
} from '../../../records/energy/energyMenu';
import { aText, listOf, mapOf, oneOf, readFields } from '../../../records/read/readFields';
import { isRecord } from '../../../utils/isRecord';
import {
  BINGO_SIZE,
  type BingoCard,
  createBingoCard,
  getDistinctItems,
  newBingoCardId,
} from './bingoCard';

/** The stored cards by menu. Only the shown one is read, so a damaged one is left as it is. */
type StoredCards = Record<string, unknown>;

const NO_CARDS: StoredCards = {};

/** The card of a menu or block. A new one is made as soon as there are enough actions. */
export function useBingoCard(
  key: string,
  menu: Pick<EnergyMenu, 'items'>,
  getTitle: (item: EnergyItem) => string,
) {
  const [cards, setCards] = useStickyState(NO_CARDS, 'nefo-energy-bingo-v1');
  const card = readCard(cards, key);

  const change = (edit: (card: BingoCard) => BingoCard) =>
    setCards((latest) => {
      const stored = readCard(latest, key);
      return stored ? { ...latest, [key]: edit(stored) } : latest;
    });
  const deal = () => {
    const dealt = createBingoCard(menu, getTitle);
    if (dealt) setCards((latest) => ({ ...latest, [key]: dealt }));
  };

  const isMissing = !card && getDistinctItems(menu.items, getTitle).length >= BINGO_SIZE;
  const isNameless = card?.cardId === '';
  const prepare = useEffectEvent(() => {
    if (isMissing) deal();
    if (isNameless) change((card) => ({ ...card, cardId: newBingoCardId() }));
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: each card is prepared once.
  useEffect(() => prepare(), [key, isMissing, isNameless]);

  return { card, change, deal };
}

function readCard(cards: StoredCards, key: string): BingoCard | null {
  const stored = cards[key];
  if (!isRecord(stored)) return null;
  const { cells = [], ...card } = readFields<Partial<BingoCard>>(stored, FIELDS);
  if (cells.length !== BINGO_SIZE) return null;
  return { cardId: '', completed: [], completionTimes: {}, saved: [], ...card, cells };
}

const tiles = listOf(oneOf(...Array(BINGO_SIZE).keys()));

const FIELDS = {
  cardId: aText,
  cells: listOf(readEnergyEntry),
  completed: tiles,
  completionTimes: mapOf(aText),
  saved: tiles,
};
