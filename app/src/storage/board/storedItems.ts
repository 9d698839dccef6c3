import type { BoardItem } from '../../records/card/boardItem';
import { BOARD_KEY } from '../../utils/boardSync';
import { parseShared } from '../parsedText';
import { readText } from '../storedText';
import { writeStorageList } from '../writeStorageList';

/** Answers false when the change could not be stored and the user was told so. */
export type SetBoardItems = (
  update: (items: readonly BoardItem[]) => BoardItem[],
  options?: { notifyError?: boolean; history?: boolean },
) => boolean;

/** Throws for a text that is no JSON. */
export function readStoredItems(): readonly BoardItem[] {
  const text = readText(BOARD_KEY);
  return text === null ? [] : (parseShared(BOARD_KEY, text) as BoardItem[]);
}

/** For code that changes the board without showing it. Throws when nothing could be stored. */
export const setStoredItems: SetBoardItems = (update) => {
  writeStorageList(BOARD_KEY, update(readStoredItems()));
  return true;
};
