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
  /** How many records had to be read for it, and how long that and the search took. */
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

/** Keeps a worker's copy of all cards and tasks up to date, and does its work once it fails. */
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
    // So many records are copied, or read in the page, without delaying a keystroke.
    const parts = splitPatch(getPatch(known, next), worker ? 2000 : 200);
    known = next;
    return new Promise((resolve, reject) => {
      waiting.set(id, { question, resolve, parsed: 0, workerMs: 0 });
      // One search after the other, since the parts of two patches must not mix.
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

  /** From now on the page searches by itself, first for those who still wait. */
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

/** What an index was told last. */
type Known = ReturnType<typeof readLists>;

function readLists(
  items: readonly BoardItem[] = [],
  tasks: readonly ReferenceTask[] = [],
  partitions?: unknown,
) {
  const entries = new Map(listReferenceEntries(items, tasks).map((entry) => [entry.key, entry]));
  return { items, tasks, partitions, entries };
}

/** Records are replaced and never changed in place, so other objects tell what changed. */
function getPatch(known: Known, next: Known): ReferencePatch {
  if (known === next) return {};
  const { entries, partitions } = next;
  const isStale = ({ key, kind, source }: ReferenceEntry) =>
    known.entries.get(key)?.source !== source ||
    // The tabs decide which cards count as archived.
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
