import type { BoardItem } from '../../records/card/boardItem';
import { listReferenceEntries } from '../../records/reference/buildReferenceCandidates';
import {
  createReferenceSearchIndex,
  type ReferencePatch,
} from '../../records/reference/createReferenceSearchIndex';
import type { ReferenceCandidate } from '../../records/reference/referenceCandidates';
import type { ReferenceTask } from '../../records/reference/referenceTasks';
import type { ReferenceEntry } from '../../records/reference/toReferenceCandidate';
import { letPageWork } from '../../utils/letPageWork';
import {
  answerReferenceSearch,
  type ReferenceSearchReply,
  type ReferenceSearchRequest,
} from './answerReferenceSearch';

export type ReferenceSearchResult = {
  matches: readonly ReferenceCandidate[];
  /** How many records had to be read, and how long reading and searching took. */
  parsed: number;
  workerMs: number;
};

type Question = [
  items?: readonly BoardItem[],
  tasks?: readonly ReferenceTask[],
  archivedPartitions?: unknown,
  query?: string,
  exclude?: string,
];

type WaitingSearch = {
  question: Question;
  resolve: (result: ReferenceSearchResult | Promise<ReferenceSearchResult>) => void;
  parsed: number;
  workerMs: number;
};

export type ReferenceSearchClient = ReturnType<typeof createReferenceSearchClient>;

/**
 * Keeps the worker's copy of all cards and tasks up to date and searches in it. If the worker fails,
 * the page searches itself.
 */
export function createReferenceSearchClient(startWorker: () => Worker) {
  const pageIndex = createReferenceSearchIndex();
  const waiting = new Map<number, WaitingSearch>();
  let candidates = new Map<string, ReferenceCandidate>();
  let known = readLists();
  let lastId = 0;
  let queue = Promise.resolve();
  let worker = start();

  function start(): Worker | null {
    try {
      const started = startWorker();
      started.onmessage = ({ data }) => receive(data);
      started.onerror = started.onmessageerror = () => giveUp(started);
      return started;
    } catch {
      return null;
    }
  }

  function search(...question: Question): Promise<ReferenceSearchResult> {
    const [items, tasks, partitions, query, exclude] = question;
    const id = ++lastId;
    const receiver = worker;
    const isKnown =
      known.items === items && known.tasks === tasks && known.partitions === partitions;
    const next = isKnown ? known : readLists(items, tasks, partitions);
    // The number of records that can be copied to the worker, or read by the page, without delaying a
    // key press.
    const parts = splitPatch(getPatch(known, next), worker ? 2000 : 200);
    known = next;
    return new Promise((resolve, reject) => {
      waiting.set(id, { question, resolve, parsed: 0, workerMs: 0 });
      // Searches run one after the other, since the parts of two patches must not mix.
      queue = queue.then(sendParts).catch((error) => (receiver ? giveUp(receiver) : reject(error)));
    });

    async function sendParts() {
      for (const patch of parts) {
        if (parts.length > 1) await letPageWork();
        if (worker !== receiver) return;
        send(
          patch === parts.at(-1) ? { id, patch, query, exclude } : { id, patch, updateOnly: true },
        );
      }
    }
  }

  function send(request: ReferenceSearchRequest) {
    if (worker) worker.postMessage(request);
    else receive(answerReferenceSearch(pageIndex, request));
  }

  function receive({ id, changed, removed, parsed, workerMs, ids }: ReferenceSearchReply) {
    for (const key of removed) candidates.delete(key);
    for (const [key, candidate] of changed) candidates.set(key, candidate);
    const search = waiting.get(id);
    if (!search) return;
    search.parsed += parsed;
    search.workerMs += workerMs;
    if (!ids) return;
    waiting.delete(id);
    const matches = ids.flatMap((key) => candidates.get(key) ?? []);
    search.resolve({ matches, parsed: search.parsed, workerMs: search.workerMs });
  }

  /** Ends the worker. The page itself now answers the waiting searches and all later ones. */
  function giveUp(failed: Worker) {
    if (worker !== failed) return;
    failed.terminate();
    worker = null;
    candidates = new Map();
    known = readLists();
    const searches = [...waiting.values()];
    waiting.clear();
    for (const { resolve, question } of searches) resolve(search(...question));
  }

  return { search };
}

/** The records that the index has. */
type Known = ReturnType<typeof readLists>;

function readLists(
  items: readonly BoardItem[] = [],
  tasks: readonly ReferenceTask[] = [],
  partitions?: unknown,
) {
  const entries = new Map(listReferenceEntries(items, tasks).map((entry) => [entry.key, entry]));
  return { items, tasks, partitions, entries };
}

/**
 * Finds the changed records. Records are replaced and never changed in place, so it is enough to
 * compare the objects.
 */
function getPatch(known: Known, next: Known): ReferencePatch {
  if (known === next) return {};
  const { entries, partitions } = next;
  const isStale = ({ key, kind, source }: ReferenceEntry) =>
    known.entries.get(key)?.source !== source ||
    // A card may count as archived because of its tab.
    (kind === 'board' && known.partitions !== partitions);
  return {
    upserts: [...entries.values()].filter(isStale),
    removed: [...known.entries.keys()].filter((key) => !entries.has(key)),
    partitions,
    order: [...entries.keys()],
  };
}

function splitPatch(patch: ReferencePatch, size: number): ReferencePatch[] {
  const { upserts = [], removed, partitions, order } = patch;
  if (upserts.length <= size) return [patch];
  const parts: ReferencePatch[] = [];
  for (let start = 0; start < upserts.length; start += size) {
    const part = upserts.slice(start, start + size);
    parts.push({ upserts: part, removed: start ? [] : removed, partitions });
  }
  return [...parts, { order }];
}
