import { readStored } from '../records/read/readStored';
import type { ReferenceTarget } from '../records/reference/referenceLinks';
import { parseOr, readText, writeText } from '../storage/storedText';

const KEY = 'nefo-recent-references';

/** What was linked last, newest first, each as `board:<id>` or `task:<id>`. */
export function readRecentReferences(): string[] {
  return readStored<string[]>(KEY, parseOr(readText(KEY), []), []);
}

export function rememberRecentReference({ kind, sourceId }: ReferenceTarget) {
  const entries = new Set([`${kind}:${sourceId}`, ...readRecentReferences()]);
  try {
    writeText(KEY, JSON.stringify([...entries].slice(0, 30)));
  } catch {
    // A full storage is reported where it matters.
  }
}
