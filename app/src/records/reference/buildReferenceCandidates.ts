import type { BoardItem } from '../card/boardItem';
import { normalizeTabList } from '../card/boardTabs';
import { perObject } from '../perObject';
import { markDuplicateCandidates, sortTitleMatchesFirst } from './referenceCandidates';
import type { ReferenceTask } from './referenceTasks';
import {
  type ReferenceSource,
  type SearchableCandidate,
  toReferenceCandidate,
} from './toReferenceCandidate';

/** All that a link can lead to: what is current first, then the newest. */
export function buildReferenceCandidates(
  items: readonly BoardItem[] = NONE,
  tasks: readonly ReferenceTask[] = NONE,
  { archivedPartitions = NONE }: { archivedPartitions?: object } = {},
): readonly SearchableCandidate[] {
  return candidatesOf(items)(tasks)(archivedPartitions);
}

const NONE: never[] = [];

const candidatesOf = perObject((items: readonly BoardItem[]) =>
  perObject((tasks: readonly ReferenceTask[]) =>
    perObject((archivedPartitions: object): readonly SearchableCandidate[] => {
      const names = normalizeTabList(archivedPartitions);
      const candidates = listReferenceSources(items, tasks).map((source) =>
        toReferenceCandidate(source, names),
      );
      return markDuplicateCandidates(candidates).sort(compareCandidates);
    }),
  ),
);

/** Stored lists may hold anything, so what is no record is left out. */
export function listReferenceSources(
  items: readonly BoardItem[],
  tasks: readonly ReferenceTask[],
): ReferenceSource[] {
  return [
    ...items.filter(Boolean).map((source) => ({ kind: 'board' as const, source })),
    ...tasks.filter(Boolean).map((source) => ({ kind: 'task' as const, source })),
  ];
}

export function compareCandidates(left: SearchableCandidate, right: SearchableCandidate): number {
  return (
    Number(right.status === 'current') - Number(left.status === 'current') ||
    right.createdAt - left.createdAt
  );
}

/** Without a query only what is current; nothing that was cancelled. */
export function filterReferenceCandidates(
  candidates: readonly SearchableCandidate[],
  query: string,
): readonly SearchableCandidate[] {
  const needle = query.trim().toLowerCase();
  const found = candidates.filter(({ status, searchIndex }) =>
    needle ? status !== 'cancelled' && searchIndex.includes(needle) : status === 'current',
  );
  return sortTitleMatchesFirst(found, query, (candidate) => candidate);
}
