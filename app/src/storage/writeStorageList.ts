/*
 * Replaces a stored list in one read, compare and write. The text found at the start is parsed as
 * the base for the board's stamps and for keepUnreadable, and goes along to writeText at the end.
 */
import type { BoardItem } from '../records/card/boardItem';
import { keepUnreadable } from '../records/read/readList';
import { stringifyList } from '../records/stringifyList';
import { BOARD_KEY, stampBoardItems } from '../utils/boardSync';
import { parseShared, shareParsed } from './parsedText';
import { readText, writeText } from './storedText';

/** Stores a whole list and tells every window. Throws when nothing could be stored. */
export function writeStorageList(key: string, list: readonly unknown[]) {
  const text = readText(key);
  // A key that holds nothing counts as an empty list.
  const stored = text === null ? [] : parseShared(key, text);
  const stamped =
    key === BOARD_KEY ? stampBoardItems(stored as BoardItem[], list as BoardItem[]) : list;
  const next = keepUnreadable(stored, stamped);
  const nextText = stringifyList(next);
  shareParsed(key, nextText, next);
  writeText(key, nextText, 'local', text);
}
