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

/**
 * All cards and tasks to which a link can lead: first the current ones, then the others, each from new
 * to old.
 */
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

/**
 * Lists the cards and tasks with their keys, and leaves out empty entries, which stored lists may hold.
 */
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

/**
 * Filters the candidates by a text. Without a text, only current ones are returned. Cancelled ones are
 * never found.
 */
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
