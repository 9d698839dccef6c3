import { BOARD_KEY } from '../utils/boardSync';

const shared = new Map<string, { text: string; value: unknown }>();

/** Parses a long list once for all screens that show it. Throws for a text that is no JSON. */
export function parseShared(key: string, text: string): unknown {
  const last = shared.get(key);
  if (last?.text === text) return last.value;
  const value: unknown = JSON.parse(text);
  // An empty entry would break whatever reads the cards, and so every change of the board. The task
  // lists are cleaned by the dashboard.
  const isDamaged = key === BOARD_KEY && Array.isArray(value) && !value.every(Boolean);
  return shareParsed(key, text, isDamaged ? value.filter(Boolean) : value);
}

/** Spares the other screens the parsing of what this one has just written. */
export function shareParsed(key: string, text: string, value: unknown): unknown {
  shared.set(key, { text, value });
  return value;
}
