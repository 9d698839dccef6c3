import type { BoardItem } from '../records/card/boardItem';
import { BOARD_KEY, stampBoardItems } from '../utils/boardSync';
import { parseShared } from './parsedText';
import { readText, writeText } from './storedText';

/** Stores a whole list and tells every window. Throws when nothing could be stored. */
export function writeStorageList(key: string, list: readonly unknown[]) {
  writeText(key, JSON.stringify(key === BOARD_KEY ? stampCards(list as BoardItem[]) : list));
}

function stampCards(cards: readonly BoardItem[]) {
  const stored = readText(BOARD_KEY);
  return stampBoardItems(stored ? (parseShared(BOARD_KEY, stored) as BoardItem[]) : [], cards);
}
