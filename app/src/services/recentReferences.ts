import { readStored } from '../records/read/readStored';
import type { ReferenceTarget } from '../records/reference/referenceLinks';
import type { TaskId } from '../records/task/task';
import { parseOr, readText, writeText } from '../storage/storedText';

const KEY = 'nefo-recent-references';

/** What was linked last, newest first, each as `board:<id>` or `task:<id>`. */
export function readRecentReferences(): string[] {
  return readStored<string[]>(KEY, parseOr(readText(KEY), []), []);
}

/** A card or task may come as it is stored, with its `id`. */
export function rememberRecentReference({
  kind,
  sourceId,
  id,
}: Pick<ReferenceTarget, 'kind'> & { sourceId?: string; id?: TaskId }) {
  const entries = new Set([`${kind}:${sourceId ?? id}`, ...readRecentReferences()]);
  try {
    writeText(KEY, JSON.stringify([...entries].slice(0, 30)));
  } catch {
    // A full storage is reported where it matters.
  }
}
