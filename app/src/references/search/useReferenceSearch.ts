import { useEffect, useMemo, useState } from 'react';
import type { BoardItem } from '../../records/card/boardItem';
import {
  buildReferenceCandidates,
  filterReferenceCandidates,
} from '../../records/reference/buildReferenceCandidates';
import type { ReferenceCandidate } from '../../records/reference/referenceCandidates';
import type { ReferenceTask } from '../../records/reference/referenceTasks';
import { getReferenceKey } from '../../records/reference/toReferenceCandidate';

type Options = {
  enabled?: boolean;
  /** A card or task that is not to be found, as `board:<id>` or `task:<id>`. */
  exclude?: string;
};

/** Answers no matches while a search runs, so that nobody picks from those of an older query. */
export function useReferenceSearch(
  items: readonly BoardItem[] = NONE,
  tasks: readonly ReferenceTask[] = NONE,
  archivedPartitions: object = NONE,
  query = '',
  { enabled = true, exclude }: Options = {},
): { matches: readonly ReferenceCandidate[]; pending: boolean } {
  const [answer, setAnswer] = useState<{
    request: object;
    matches: readonly ReferenceCandidate[];
  }>();
  const request = useMemo(
    () => ({ items, tasks, archivedPartitions, query, enabled, exclude }),
    [items, tasks, archivedPartitions, query, enabled, exclude],
  );
  useEffect(() => {
    const { items, tasks, archivedPartitions, query, enabled, exclude } = request;
    if (!enabled) return;
    const found = filterReferenceCandidates(
      buildReferenceCandidates(items, tasks, { archivedPartitions }),
      query,
    );
    setAnswer({ request, matches: found.filter((one) => getReferenceKey(one) !== exclude) });
  }, [request]);
  return answer?.request === request
    ? { matches: answer.matches, pending: false }
    : { matches: NONE, pending: enabled };
}

const NONE: never[] = [];
