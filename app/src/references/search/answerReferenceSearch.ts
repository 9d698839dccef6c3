import type {
  ReferencePatch,
  ReferenceSearchIndex,
} from '../../records/reference/createReferenceSearchIndex';
import type { ReferenceCandidate } from '../../records/reference/referenceCandidates';

export type ReferenceSearchRequest = {
  /** The number of the search. */
  id: number;
  patch: ReferencePatch;
  /** More of the patch follows, so it is too early to search. */
  updateOnly?: boolean;
  query?: string;
  exclude?: string;
};

export type ReferenceSearchReply = {
  id: number;
  changed: readonly [string, ReferenceCandidate][];
  removed: readonly string[];
  /** How many records were read. */
  parsed: number;
  /** What was found, in its order. */
  ids?: readonly string[];
  workerMs: number;
};

/** The worker's work, which the page does by itself where it has no worker. */
export function answerReferenceSearch(
  index: ReferenceSearchIndex,
  { id, patch, updateOnly, query = '', exclude }: ReferenceSearchRequest,
): ReferenceSearchReply {
  const start = performance.now();
  const update = index.update(patch);
  const ids = updateOnly ? undefined : index.search(query, exclude);
  return { id, ...update, ids, workerMs: performance.now() - start };
}
