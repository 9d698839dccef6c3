import type { BoardItem } from '../card/boardItem';
import { normalizeTabList } from '../card/boardTabs';
import { perObject } from '../perObject';
import { markDuplicateCandidates, sortTitleMatchesFirst } from './referenceCandidates';
import type { ReferenceTask } from './referenceTasks';
import {
  type ReferenceEntry,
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
      const candidates = listReferenceEntries(items, tasks).map(({ kind, source }) =>
        toReferenceCandidate(kind, source, names),
      );
      return markDuplicateCandidates(candidates).sort(compareCandidates);
    }),
  ),
);

/** Stored lists may hold anything, so what is no record is left out. */
export function listReferenceEntries(
  items: readonly BoardItem[],
  tasks: readonly ReferenceTask[],
): ReferenceEntry[] {
  return [...items.filter(Boolean).map(toCardEntry), ...tasks.filter(Boolean).map(toTaskEntry)];
}

const toCardEntry = perObject(
  (source: BoardItem): ReferenceEntry => ({ key: `board:${source.id}`, kind: 'board', source }),
);

const toTaskEntry = perObject(
  (source: ReferenceTask): ReferenceEntry => ({ key: `task:${source.id}`, kind: 'task', source }),
);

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
  return sortTitleMatchesFirst(found, query);
}
