/*
 * Checks which requests the search client posts and that its searches are still answered when the
 * worker breaks. connect builds a client around a fake worker, which records each request, answers
 * from an index of its own and delivers the reply through onmessage in a later turn. Client and
 * index both remember what earlier searches sent, so the steps within a test depend on their
 * order.
 */
import { expect, test, vi } from 'vitest';
import type { BoardItem } from '../../records/card/boardItem';
import { createReferenceSearchIndex } from '../../records/reference/createReferenceSearchIndex';
import { getReferenceKey } from '../../records/reference/toReferenceCandidate';
import { answerReferenceSearch, type ReferenceSearchRequest } from './answerReferenceSearch';
import { createReferenceSearchClient } from './createReferenceSearchClient';

const card = (id: number, content = 'Tea'): BoardItem => ({ id, type: 'text', content });
const TASKS = [{ id: 1, text: 'Tea' }];
/**
 * The client compares lists by identity. A new empty array for each search would count as a
 * changed list, and a repeated search would no longer send an empty patch.
 */
const NO_TASKS: never[] = [];
const TABS: string[] = [];

test('only changed records are sent to the worker', async () => {
  const { client, requests } = connect();
  const cards = [card(1), card(2)];
  const renamed = [card(1, 'Green tea'), ...cards.slice(1)];
  // Empties the record of requests first, so that the one read afterwards belongs to this
  // question. These lists are small enough to go out in a single request.
  const sendsFor = async (...question: Parameters<typeof client.search>) => {
    requests.length = 0;
    const { matches, parsed } = await client.search(...question);
    const [{ patch }] = requests as [ReferenceSearchRequest];
    const upserts = patch.upserts?.map(({ key }) => key);
    expect(parsed).toBe(upserts?.length ?? 0);
    return { found: matches.map(({ title }) => title), upserts, removed: patch.removed };
  };
  expect(await sendsFor(cards, TASKS, TABS, 'tea')).toEqual({
    found: ['Tea', 'Tea', 'Tea'],
    upserts: ['board:1', 'board:2', 'task:1'],
    removed: [],
  });
  // The same lists again give an empty patch. Its upserts and removed are undefined, which toEqual
  // treats like missing keys.
  expect(await sendsFor(cards, TASKS, TABS, 'green')).toEqual({ found: [] });
  expect(await sendsFor(renamed, TASKS, TABS, 'green')).toEqual({
    found: ['Green tea'],
    upserts: ['board:1'],
    removed: [],
  });
  expect(await sendsFor(renamed, [], TABS, 'tea', 'board:1')).toEqual({
    found: ['Tea'],
    upserts: [],
    removed: ['task:1'],
  });
  // A card may count as archived because of its tab, so all cards are sent again when the tabs change.
  expect((await sendsFor(renamed, [], ['Old'], '')).upserts).toEqual(['board:1', 'board:2']);
});

test('many records are sent in parts, without another search between them', async () => {
  const { client, requests } = connect();
  // Puts a card into the index that the next list lacks, so that the following patch has one
  // removal.
  await client.search([card(9999)], NO_TASKS, TABS, '');
  requests.length = 0;
  const cards = Array.from({ length: 4001 }, (_, id) => card(id));
  const answers = await Promise.all([
    client.search(cards, NO_TASKS, TABS, '4000'),
    client.search(cards, NO_TASKS, TABS, '17'),
  ]);
  // 4001 new records at 2000 a part make 2000, 2000 and 1, then a last request with the order and
  // the query. The removal goes only with the first part. The second search was asked with the
  // same lists, so its patch is empty, and it waits in the queue behind all parts of the first.
  expect(
    requests.map(({ patch, updateOnly, query }) => [
      patch.upserts?.length,
      patch.removed?.length,
      patch.order?.length,
      updateOnly,
      query,
    ]),
  ).toEqual([
    [2000, 1, undefined, true, undefined],
    [2000, 0, undefined, true, undefined],
    [1, 0, undefined, true, undefined],
    [undefined, undefined, 4001, undefined, '4000'],
    [undefined, undefined, undefined, undefined, '17'],
  ]);
  // The client adds up the records read over all replies to one search: 2000 + 2000 + 1 + 0.
  expect(answers[0]).toMatchObject({ matches: [{ sourceId: '4000' }], parsed: 4001 });
});

test.each<[string, (worker: Worker) => void]>([
  ['fails', (worker) => worker.onerror?.({} as ErrorEvent)],
  ['sends an unreadable message', (worker) => worker.onmessageerror?.({} as MessageEvent)],
  ['cannot be sent a record', () => {}],
])('every search is answered even if the worker %s', async (what, fail) => {
  const { client, worker } = connect(() => {
    // Thrown out of postMessage, this reaches the catch of the client's queue, which gives up the
    // worker without any event from it.
    if (what === 'cannot be sent a record') throw new Error('not to be copied');
  });
  const searches = [
    client.search([card(1)], TASKS, TABS, 'tea'),
    client.search([card(1)], TASKS, TABS, 'tea', 'board:1'),
  ];
  // Runs in the same turn as the searches, before their queued requests are posted. Those sends
  // then stop, because the worker they were meant for is gone, and the page asks both questions
  // again itself.
  fail(worker);
  const found = (await Promise.all(searches)).map(({ matches }) => matches.map(getReferenceKey));
  expect(found).toEqual([['board:1', 'task:1'], ['task:1']]);
  expect(worker.terminate).toHaveBeenCalledOnce();
  expect((await client.search([card(2)], [], TABS, 'tea')).matches).toHaveLength(1);
});

test('a page without a worker searches by itself', async () => {
  const client = createReferenceSearchClient(() => {
    throw new Error('no workers here');
  });
  // With the task these are 501 records, more than the 200 that the page reads at once, so this
  // also covers the parts without a worker.
  const cards = Array.from({ length: 500 }, (_, id) => card(id));
  expect((await client.search(cards, TASKS, TABS, 'tea')).matches).toHaveLength(501);
});

/** A fake worker that answers like the real one, unless the test replaces its answers. */
function connect(receive?: () => void) {
  const requests: ReferenceSearchRequest[] = [];
  const index = createReferenceSearchIndex();
  const worker = {
    terminate: vi.fn(),
    postMessage(request: ReferenceSearchRequest) {
      requests.push(request);
      // No reply follows here, so a search can only be settled by giving up the worker.
      if (receive) return receive();
      const data = answerReferenceSearch(index, request);
      setTimeout(() => worker.onmessage?.({ data } as MessageEvent));
    },
  } as Partial<Worker> as Worker;
  return { client: createReferenceSearchClient(() => worker), requests, worker };
}
