/*
 * Runs the server as an assistant's program would meet it, with a real client over a transport in
 * memory. Stored data comes in through one callback, and writes end at a mock that records them
 * and returns the sent body as the task. The tests cover reading, repeated requests and refused
 * arguments. Failures are read from the error field of an answer, as the calls themselves don't
 * throw.
 */
import { Client } from '@modelcontextprotocol/sdk/client/index.js';
import { InMemoryTransport } from '@modelcontextprotocol/sdk/inMemory.js';
import { expect, test, vi } from 'vitest';
import { createTavrinServer } from './create-server';
import type { Snapshot } from './tavrin-query';

const DATA = {
  'nefo-tasks': [
    { id: 1, text: 'Call mum', order: 2, dueDate: '2026-09-18', updatedAt: 'v1' },
    { id: 2, text: 'Tax', order: 1, dueDate: '2026-09-17T23:30:00.000Z' },
    {
      id: 3,
      text: 'Walk',
      order: 3,
      done: true,
      dueDate: '2026-09-18',
      subtasks: [{ id: 4, text: 'TEA' }],
    },
  ],
  'nefo-archived-tasks': [{ id: 5, text: 'Tea', done: true }],
  'nefo-pasteboard': [
    {
      id: 6,
      type: 'text',
      content: `Green tea ${'x'.repeat(600)}`,
      partition: 'Home',
      createdAt: 1000,
    },
    {
      id: 7,
      type: 'image',
      content: 'data:image/png;base64,tea',
      createdAt: 2000,
      updatedAt: 'v2',
    },
    { id: 8, type: 'text', content: 'Tea', archivedAt: '2026-09-01', partition: 'Old' },
  ],
  'nefo-cycle': { startDate: '2026-09-16' },
};

/** A real client that talks to the server as an assistant's program does. */
async function open(data: Snapshot['data'] = DATA) {
  const send = vi.fn(async (_method: string, _path: string, body?: object) => ({ task: body }));
  const server = createTavrinServer(async () => ({ exportedAt: 'now', data }), send);
  const client = new Client({ name: 'assistant', version: '1' });
  const [here, there] = InMemoryTransport.createLinkedPair();
  // Both sides connect at once, because the client waits for the server's reply to its handshake.
  // Awaited first and alone, it would wait for a reply that nobody sends.
  await Promise.all([server.connect(there), client.connect(here)]);
  async function call(name: string, given: Record<string, unknown> = {}) {
    const { content } = await client.callTool({ name, arguments: given });
    return JSON.parse((content as { text: string }[])[0]?.text ?? '');
  }
  return { client, call, send };
}
const ids = (records: readonly { id: unknown }[]) => records.map(({ id }) => id);

test('an assistant reads, filters and searches tasks and cards', async () => {
  const { call } = await open();
  const { tasks, total, nextOffset } = await call('list_tasks', { limit: 2 });
  // Tasks are sorted by their order field, not by id. The total counts the three active tasks,
  // done or not, and leaves out the archived one.
  expect({ ids: ids(tasks), total, nextOffset }).toEqual({ ids: [2, 1], total: 3, nextOffset: 2 });
  expect(tasks[1]).toMatchObject({
    text: 'Call mum',
    done: false,
    updatedAt: 'v1',
    source: 'active',
  });
  const all = { includeArchived: true, done: true };
  expect(ids((await call('list_tasks', all)).tasks)).toEqual([3, 5]);

  const { results } = await call('search', { query: 'tea' });
  // Task 3 matches through its subtask, whatever the case of the letters. Archived records are
  // found without asking for them, but image 7 is not, although its data contains the word.
  expect(ids(results.map(({ item }: { item: { id: unknown } }) => item))).toEqual([3, 6, 8, 5]);

  const { items, tabs } = await call('list_board_items');
  // Only the archived card 8 is in the tab Old, so that tab is not listed.
  expect(tabs).toEqual(['Home']);
  expect(items).toMatchObject([
    { id: 7, updatedAt: 'v2' },
    { id: 6, tab: 'Home', contentTruncated: true, updatedAt: null },
  ]);
  // The stored text has 610 characters, 10 and then 600, so it is cut.
  expect(items[1].content).toHaveLength(500);

  const today = await call('get_today_context');
  // Task 3 is due on the 18th as well, but it is done and so left out. Task 2, due at 23:30 UTC on
  // the 17th, counts as overdue.
  expect([today.date, ids(today.tasks), ids(today.overdueTasks)]).toEqual(['2026-09-18', [1], [2]]);
  // The start date itself is day 1, so the 16th to the 18th gives 3.
  expect(today.cycle).toEqual({ day: 3, phase: 'menstrual' });
});

test('a request that an assistant sends again changes nothing a second time', async () => {
  const { call, send } = await open();
  const wish = { text: 'Tea @tomorrow', requestId: 'a' };
  const first = await call('create_task', wish);
  // The same fields in another order still count as the same request.
  const again = await call('create_task', { requestId: 'a', text: 'Tea @tomorrow' });
  const other = await call('create_task', { ...wish, text: 'Rice' });
  expect(first.task).toMatchObject({ text: 'Tea', dueDate: '2026-09-19' });
  expect(again).toEqual(first);
  expect(other.task.id).not.toBe(first.task.id);
  // The repeated request never reached the mock. The one for rice did, since its text differs
  // although its requestId is the same.
  expect(send).toHaveBeenCalledTimes(2);

  // A failed answer is not remembered, so the same request runs again.
  send.mockRejectedValueOnce(new Error('storage_conflict'));
  const done = { id: 'a/b', expectedUpdatedAt: null, requestId: 'b' };
  expect(await call('complete_task', done)).toEqual({ error: 'storage_conflict' });
  await call('complete_task', done);
  // The slash in the id is escaped, or it would split the path. The requestId is not passed on,
  // while a null expectedUpdatedAt is.
  expect(send).toHaveBeenLastCalledWith('PATCH', '/tasks/a%2Fb', {
    done: true,
    expectedUpdatedAt: null,
  });
});

test('a tool refuses fields and values that its schema doesn’t name', async () => {
  const { client, call, send } = await open();
  const { tools } = await client.listTools();
  expect(tools).toHaveLength(11);
  const wrong: [string, object][] = [
    ['create_task', { text: 'Tea', path: '/etc' }],
    ['create_task', { text: '' }],
    ['import_tasks', { input: 'Tea' }],
    ['update_task', { id: 1, subtasks: [{ id: 2, deleted: true, text: 'x' }] }],
    ['list_tasks', { limit: 0 }],
  ];
  for (const [tool, given] of wrong) {
    expect((await call(tool, { ...given })).error).toMatch('invalid_arguments');
  }
  expect(await call('delete_task', { id: 1 })).toEqual({ error: 'unknown_tool' });
  // Each of the two fields is valid by itself, so their clash gets a code of its own.
  const both = { source: 'archived', includeArchived: true };
  expect(await call('list_tasks', both)).toEqual({ error: 'invalid_source' });
  expect(send).not.toHaveBeenCalled();
});
