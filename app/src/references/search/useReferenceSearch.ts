/*
 * Finds matches through the shared search client in an effect, or during rendering if the page has
 * no workers. All inputs are bundled into one memoized request, whose identity starts a search and
 * tells whether the stored answer still fits.
 */
import { useEffect, useMemo, useState } from 'react';
import type { BoardItem } from '../../records/card/boardItem';
import {
  buildReferenceCandidates,
  filterReferenceCandidates,
} from '../../records/reference/buildReferenceCandidates';
import type { ReferenceCandidate } from '../../records/reference/referenceCandidates';
import type { ReferenceTask } from '../../records/reference/referenceTasks';
import { getReferenceKey } from '../../records/reference/toReferenceCandidate';
import { searchReferences } from './searchReferences';

type Options = {
  enabled?: boolean;
  /** A card or task to leave out, as `board:<id>` or `task:<id>`. */
  exclude?: string;
};

type Matches = readonly ReferenceCandidate[];

/**
 * Searches cards and tasks. While a search runs there are no matches, so that nobody picks one of an
 * older query.
 */
export function useReferenceSearch(
  items: readonly BoardItem[] = NONE,
  tasks: readonly ReferenceTask[] = NONE,
  archivedPartitions: object = NONE,
  query = '',
  { enabled = true, exclude }: Options = {},
): { matches: Matches; pending: boolean } {
  // Callers must pass lists that stay the same between renders. With a new array each time, every
  // answer would cause a render, a new request and another search, and no answer would ever fit.
  const request = useMemo(
    () => ({ items, tasks, archivedPartitions, query, enabled, exclude }),
    [items, tasks, archivedPartitions, query, enabled, exclude],
  );
  const [answer, setAnswer] = useState<{ request: Request; matches: Matches }>();
  const direct = useMemo(() => (hasWorkers() ? null : searchDirectly(request)), [request]);
  useEffect(() => {
    const { items, tasks, archivedPartitions, query, enabled, exclude } = request;
    if (!enabled || !hasWorkers()) return;
    let isCurrent = true;
    searchReferences(items, tasks, archivedPartitions, query, exclude).then(({ matches }) => {
      if (isCurrent) setAnswer({ request, matches });
    });
    return () => {
      isCurrent = false;
    };
  }, [request]);
  // When the query goes from "te" to "tea", the stored answer belongs to the old request and is
  // ignored in that same render, before the effect runs.
  const matches = direct ?? (answer?.request === request ? answer.matches : null);
  // An empty list is truthy, so a search that found nothing isn't pending.
  return { matches: matches ?? NONE, pending: enabled && !matches };
}

/**
 * One shared array, since a new default at each render would change the request.
 */
const NONE: never[] = [];

type Request = {
  items: readonly BoardItem[];
  tasks: readonly ReferenceTask[];
  archivedPartitions: object;
  query: string;
} & Options;

function hasWorkers(): boolean {
  return typeof Worker === 'function';
}

function searchDirectly({
  items,
  tasks,
  archivedPartitions,
  query,
  enabled,
  exclude,
}: Request): Matches {
  if (!enabled) return NONE;
  const candidates = buildReferenceCandidates(items, tasks, { archivedPartitions });
  return filterReferenceCandidates(candidates, query).filter(
    (candidate) => getReferenceKey(candidate) !== exclude,
  );
}
