import { readStored } from '../records/read/readStored';

const shared = new Map<string, { text: string; value: unknown }>();

/** Reads a long list once for all screens that show it. Throws for a text that is no JSON. */
export function parseShared(key: string, text: string): unknown {
  const last = shared.get(key);
  if (last?.text === text) return last.value;
  return shareParsed(key, text, readStored<unknown>(key, JSON.parse(text), null));
}

/** Spares the other screens the parsing of what this one has just written. */
export function shareParsed(key: string, text: string, value: unknown): unknown {
  shared.set(key, { text, value });
  return value;
}
