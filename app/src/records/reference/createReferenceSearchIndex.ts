import { normalizeTabList } from '../card/boardTabs';
import { compareCandidates, filterReferenceCandidates } from './buildReferenceCandidates';
import { getCandidateDuplicateKeys, type ReferenceCandidate } from './referenceCandidates';
import {
  getReferenceKey,
  type ReferenceEntry,
  type SearchableCandidate,
  toReferenceCandidate,
} from './toReferenceCandidate';

/** The changes since the last patch. */
export type ReferencePatch = {
  upserts?: readonly ReferenceEntry[];
  removed?: readonly string[];
  /** The names of the archived tabs, in any form in which they are stored. */
  partitions?: unknown;
  /** All keys in the order of their lists. Missing if the order can't have changed. */
  order?: readonly string[];
};

export type ReferenceSearchIndex = ReturnType<typeof createReferenceSearchIndex>;

/**
 * Creates an index of all cards and tasks. It reads only the records in a patch again, and knows which
 * records look alike.
 */
export function createReferenceSearchIndex() {
  const candidates = new Map<string, SearchableCandidate>();
  const lookAlikes = new Map<string, string[]>();
  let positions = new Map<string, number>();
  let sorted: SearchableCandidate[] | null = null;

  function update({ upserts = [], removed = [], partitions, order }: ReferencePatch) {
    const changed = new Set<string>();
    const archivedPartitions = normalizeTabList(partitions);
    for (const key of removed) remove(key, changed);
    for (const entry of upserts) {
      remove(entry.key, changed);
      add(entry.key, toReferenceCandidate(entry.kind, entry.source, archivedPartitions), changed);
    }
    if (order) positions = new Map(order.map((key, position) => [key, position]));
    if (order || upserts.length || removed.length) sorted = null;
    return {
      changed: [...changed].filter((key) => candidates.has(key)).map(describe),
      removed,
      parsed: upserts.length,
    };
  }

  function search(query: string, exclude?: string): string[] {
    sorted ??= [...candidates.values()].sort(
      (left, right) => compareCandidates(left, right) || positionOf(left) - positionOf(right),
    );
    const keys = filterReferenceCandidates(sorted, query).map(getReferenceKey);
    return keys.filter((key) => key !== exclude);
  }

  function add(key: string, candidate: SearchableCandidate, changed: Set<string>) {
    candidates.set(key, candidate);
    changed.add(key);
    for (const name of getCandidateDuplicateKeys(candidate)) {
      const keys = lookAlikes.get(name);
      if (!keys) lookAlikes.set(name, [key]);
      else {
        markLoner(keys, changed);
        keys.push(key);
      }
    }
  }

  function remove(key: string, changed: Set<string>) {
    const candidate = candidates.get(key);
    if (!candidate) return;
    candidates.delete(key);
    for (const name of getCandidateDuplicateKeys(candidate)) {
      const keys = lookAlikes.get(name)?.filter((other) => other !== key) ?? [];
      markLoner(keys, changed);
      if (keys.length) lookAlikes.set(name, keys);
      else lookAlikes.delete(name);
    }
  }

  function describe(key: string): [string, ReferenceCandidate] {
    const candidate = candidates.get(key) as SearchableCandidate;
    const [duplicateTitle, duplicateDate] = getCandidateDuplicateKeys(candidate).map(
      (name) => lookAlikes.get(name)?.length !== 1,
    );
    // The searched text is long and never shown, so it isn't returned.
    const shown = { ...candidate, searchIndex: undefined, duplicateTitle, duplicateDate };
    return [key, shown];
  }

  function positionOf(candidate: SearchableCandidate): number {
    return positions.get(getReferenceKey(candidate)) ?? 0;
  }

  return { update, search };
}

/** Marks a record that was or is the only one with its title. It is shown differently from now on. */
function markLoner(keys: readonly string[], changed: Set<string>) {
  const [only] = keys;
  if (only !== undefined && keys.length === 1) changed.add(only);
}
