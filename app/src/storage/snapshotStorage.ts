import { parseOr } from './storedText';

/** What a backup holds: lists and records as such, every other value as its stored text. */
export function snapshotStorage(
  storage: Storage,
  keyFilter: (key: string) => boolean,
): Record<string, unknown> {
  const keys = Array.from(storage, (_, index) => storage.key(index) ?? '');
  return Object.fromEntries(
    keys
      .filter((key) => key && keyFilter(key))
      .map((key) => [key, readValue(storage.getItem(key))]),
  );
}

function readValue(text: string | null): unknown {
  return /^[{[]/.test(text ?? '') ? parseOr<unknown>(text, text) : text;
}
