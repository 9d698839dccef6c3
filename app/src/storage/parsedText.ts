import type { BoardItem } from '../records/card/boardItem';
import { parseChanged } from '../records/parseChanged';
import { keepUnreadable, toStoredEntries } from '../records/read/readList';
import { readStored } from '../records/read/readStored';
import { BOARD_KEY, stampRewrites } from '../utils/boardSync';

type Parsed = {
  text: string;
  /** The records that screens can read. */
  value: unknown;
  /** All that the text holds, with records that no screen can read. */
  stored: unknown;
};

/** The two newest texts of each key, since it takes both to find out what was changed. */
const shared = new Map<string, Parsed[]>();

/** Reads a long list once for all screens that show it. Throws for a text that is no JSON. */
export function parseShared(key: string, text: string): unknown {
  return parse(key, text).value;
}

/** Reads a text with the records that no screen can read. Throws for a text that is no JSON. */
export function parseWithUnreadable(key: string, text: string): unknown {
  return parse(key, text).stored;
}

/** The newest text under the key that this page has read or written. */
export const getLastText = (key: string) => shared.get(key)?.[0]?.text;

/** Remembers what was just written, so that no other screen has to parse it. */
export function shareParsed(key: string, text: string, value: unknown) {
  const stored = Array.isArray(value) ? toStoredEntries(value) : value;
  remember(key, { text, value, stored });
}

function parse(key: string, text: string): Parsed {
  const known = shared.get(key)?.find((parsed) => parsed.text === text);
  if (known) return known;
  const stored = parseChanged(shared.get(key)?.[0]?.stored, text);
  const value = withRewritesStamped(key, readStored<unknown>(key, stored, null));
  return remember(key, { text, value, stored });
}

/**
 * Dates what other programs have changed on the board's cards. Only here are the cards known as they were before.
 */
function withRewritesStamped(key: string, value: unknown): unknown {
  const [newest] = shared.get(key) ?? [];
  if (key !== BOARD_KEY || !newest) return value;
  const cards = stampRewrites(newest.value as BoardItem[], value as BoardItem[]);
  return keepUnreadable(value, cards);
}

function remember(key: string, parsed: Parsed): Parsed {
  const [newest] = shared.get(key) ?? [];
  shared.set(key, newest ? [parsed, newest] : [parsed]);
  return parsed;
}
