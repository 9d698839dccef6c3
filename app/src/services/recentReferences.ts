import { readStored } from '../records/read/readStored';
import type { ReferenceTarget } from '../records/reference/referenceLinks';
import type { TaskId } from '../records/task/task';
import { parseOr, readText, writeText } from '../storage/storedText';

const KEY = 'nefo-recent-references';

/** The last cards and tasks that were linked, newest first, as `board:<id>` or `task:<id>`. */
export function readRecentReferences(): string[] {
  return readStored<string[]>(KEY, parseOr(readText(KEY), []), []);
}

/** Takes a reference with `sourceId`, or a stored card or task with `id`. */
export function rememberRecentReference({
  kind,
  sourceId,
  id,
}: Pick<ReferenceTarget, 'kind'> & { sourceId?: string; id?: TaskId }) {
  const entries = new Set([`${kind}:${sourceId ?? id}`, ...readRecentReferences()]);
  try {
    writeText(KEY, JSON.stringify([...entries].slice(0, 30)));
  } catch {
    // The list is only a convenience, so a full storage need not be reported here.
  }
}
