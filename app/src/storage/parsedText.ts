import type { BoardItem } from '../records/card/boardItem';
import { keepUnread } from '../records/read/readList';
import { readStored } from '../records/read/readStored';
import { BOARD_KEY, stampRewrites } from '../utils/boardSync';

const shared = new Map<string, { text: string; value: unknown }>();

/** Reads a long list once for all screens that show it. Throws for a text that is no JSON. */
export function parseShared(key: string, text: string): unknown {
  const last = shared.get(key);
  if (last?.text === text) return last.value;
  const value = readStored<unknown>(key, JSON.parse(text), null);
  if (key !== BOARD_KEY || !last) return shareParsed(key, text, value);
  const cards = stampRewrites(last.value as BoardItem[], value as BoardItem[]);
  return shareParsed(key, text, keepUnread(value, cards));
}

/** Spares the other screens the parsing of what this one has just written. */
export function shareParsed(key: string, text: string, value: unknown): unknown {
  shared.set(key, { text, value });
  return value;
}
