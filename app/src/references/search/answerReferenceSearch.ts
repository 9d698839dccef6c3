import type {
  ReferencePatch,
  ReferenceSearchIndex,
} from '../../records/reference/createReferenceSearchIndex';
import type { ReferenceCandidate } from '../../records/reference/referenceCandidates';

export type ReferenceSearchRequest = {
  /** The number of the search. */
  id: number;
  patch: ReferencePatch;
  /** Whether more parts of the patch follow. Nothing is searched then. */
  updateOnly?: boolean;
  query?: string;
  exclude?: string;
};

export type ReferenceSearchReply = {
  id: number;
  changed: readonly [string, ReferenceCandidate][];
  removed: readonly string[];
  /** How many records had to be read. */
  parsed: number;
  /** The results in their order. Missing after a mere update. */
  ids?: readonly string[];
  workerMs: number;
};

/** Updates the index and searches in it. The worker runs this, or the page itself if it has no worker. */
export function answerReferenceSearch(
  index: ReferenceSearchIndex,
  { id, patch, updateOnly, query = '', exclude }: ReferenceSearchRequest,
): ReferenceSearchReply {
  const start = performance.now();
  const update = index.update(patch);
  const ids = updateOnly ? undefined : index.search(query, exclude);
  return { id, ...update, ids, workerMs: performance.now() - start };
}
