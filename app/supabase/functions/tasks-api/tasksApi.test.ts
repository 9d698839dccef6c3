/*
 * Tests the service from outside, through its handler and a backend with a real database
 * interface. Most tests call `open` to get an account with its own data, device and key, then send
 * web requests with `ask`, `read` or `send`, and compare the answers with what a device gets when
 * it merges the cloud. On the way, `request` checks each answer that has a body against the
 * published description of the API. All tests share one backend, so each account needs a name of
 * its own, and the expected dates rely on a clock set to 2026-09-18.
 */
import { type Schema, Validator } from '@cfworker/json-schema';
import { Client } from '@modelcontextprotocol/sdk/client/index.js';
import { StreamableHTTPClientTransport } from '@modelcontextprotocol/sdk/client/streamableHttp.js';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { startBackend } from '../../../../dev/backend/startBackend';
import { followStamps } from '../../../src/records/task/followStamps';
import { mergeSyncedValues } from '../../../src/sync/merge/mergeSyncedValues';
import { readProjectKey } from '../_shared/readProjectKey';
import { askProject } from './database';
import { describeApi } from './describeApi';

type Backend = Awaited<ReturnType<typeof startBackend>>;
type Device = Awaited<ReturnType<Backend['signIn']>>;
type Values = Record<string, unknown>;
/**
 * Without a method, a request with a body is a POST and one without is a GET. A body given as a
 * string is sent as it stands, which allows broken JSON.
 */
type Asked = { path: string; method?: string; body?: unknown; headers?: Record<string, string> };

let backend: Backend;
beforeAll(async () => {
  backend = await startBackend();
});
afterAll(() => backend.close());

/**
 * Serves as the time of change of the seeded tasks, so a test can pass it as `expectedUpdatedAt`
 * without reading the task first.
 */
const LONG_AGO = '2026-09-01T08:00:00.000Z';
const task = (id: number | string, more = {}) => ({
  id,
  text: `Task ${id}`,
  createdAt: LONG_AGO,
  updatedAt: LONG_AGO,
  ...more,
});

/** Creates an account with these values in the cloud, a device and a key. */
async function open(name: string, values: Values = {}) {
  const device = await backend.signIn(`${name}@x.example`);
  // The device writes the data as an app would, not through the API. `values` comes last and may
  // replace the empty task list.
  await device.rpc('patch_sync_data', { p_patch: { 'nefo-tasks': [], ...values } });
  // Also used by tests to replace the key with `rotate`, or to end it with `revoke`, which leaves
  // no key that works.
  const manage = async (p_action: string) =>
    (await device.rpc('manage_task_api_key', { p_action })).data.token;
  const token = await manage('rotate');
  const ask = (asked: Asked) => request(token, asked);
  // Gives the answer without its status, so a refusal shows up as an object with an `error`. Tests
  // that need the status use `ask`.
  const read = async (path: string) => (await ask({ path })).answer;
  const send = async (path: string, body: unknown, method = 'POST') =>
    (await ask({ path, body, method })).answer;
  return { device, manage, token, ask, read, send };
}

async function request(
  token: string,
  { path, body, method = body ? 'POST' : 'GET', headers }: Asked,
) {
  // The handler takes what follows `/tasks-api/v1` as the path, so `/tasks` here reaches the
  // operation of that name.
  const address = `http://backend.example/functions/v1/tasks-api/v1${path}`;
  // Each request with a body gets a fresh idempotency key, so that equal requests count as
  // separate ones. The given headers are spread last: a test can repeat a key, or blank it to have
  // it refused.
  const response = await backend.handler(
    new Request(address, {
      method,
      headers: {
        authorization: `Bearer ${token}`,
        ...(body !== undefined && {
          'content-type': 'application/json',
          'idempotency-key': crypto.randomUUID(),
        }),
        ...headers,
      },
      body: typeof body === 'string' ? body : JSON.stringify(body),
    }),
  );
  const text = await response.text();
  // A 304 has no body. Its answer stays an empty text and isn't compared with the description.
  const answer = text && JSON.parse(text);
  if (text) expectAsDescribed(method, path, response.status, answer);
  return { status: response.status, answer, headers: response.headers };
}

/**
 * Built once from the same address as the requests. A new status or field that the description
 * lacks makes the tests fail, even where they don't look at it.
 */
const API = describeApi('http://backend.example');

function expectAsDescribed(method: string, path: string, status: number, answer: unknown) {
  // The query is cut off, and below `{id}` stands for one part of a path:
  // `/api/v1/tasks/1/complete` fits `/api/v1/tasks/{id}/complete`, but not `/api/v1/tasks/{id}`.
  const address = `/api/v1${path.replace(/\?.*/, '')}`;
  const known = Object.keys(API.paths).find((pattern) =>
    new RegExp(`^${pattern.replace('{id}', '[^/]+')}$`).test(address),
  );
  const operation = API.paths[known ?? '']?.[method.toLowerCase()] as
    | { responses: Record<number, { content: Record<string, { schema: Schema }> }> }
    | undefined;
  // An address or method that isn't described may only be refused as such.
  if (!operation) return expect([404, 405]).toContain(status);
  const schema = operation.responses[status]?.content['application/json']?.schema;
  expect(schema, `${method} ${path} may answer ${status}`).toBeDefined();
  // The components are added because a schema may refer to them, and such a reference is resolved
  // from the root.
  const validator = new Validator({ ...schema, components: API.components } as Schema, '2020-12');
  expect(validator.validate(answer).errors).toEqual([]);
}

/** What a device holds once it has merged what is in the cloud. */
async function merge(device: Device, local: Values): Promise<Values> {
  // Without hashes the device claims to know nothing, and it reads the page at offset 0.
  const { data } = await device.rpc('pull_sync_page', {
    p_request: { hashes: null },
    p_transfer: null,
    p_offset: 0,
  });
  // The result depends on `local` too: tests pass an older copy to see whether it brings back what
  // the cloud has changed since.
  return mergeSyncedValues(local, data.result.data);
}

test('a program and a device that change different fields of a task both have their way', async () => {
  const known = task(1, { done: false, order: 0 });
  const { device, send } = await open('fields', { 'nefo-tasks': [known] });
  const change = { expectedUpdatedAt: LONG_AGO, done: true };
  const { task: done } = await send('/tasks/1', change, 'PATCH');
  // The times of single edits are needed for merging, but runTool strips them from the answers.
  expect(done).not.toHaveProperty('_edits');
  // This copy is a second newer and still says `done: false`. If the newer record won as a whole,
  // the program's change would be lost.
  const edit = { ...known, text: 'Tea', updatedAt: new Date(Date.now() + 1000).toISOString() };
  // Compares the copies before and after, so that the merge can tell that the device changed the
  // text and not `done`.
  const renamed = followStamps([known], [edit], () => undefined);
  const { 'nefo-tasks': tasks } = await merge(device, { 'nefo-tasks': renamed });
  expect(tasks).toMatchObject([{ text: 'Tea', done: true }]);
});

test('a task moves through the lists, and a device with an older copy doesn’t undo that', async () => {
  // The second id has a slash, a space and an umlaut, to test that ids survive their way through a
  // path.
  const local = { 'nefo-tasks': [task(1, { order: 4 }), task('a/b ü', { order: 5 })] };
  const { device, read, send } = await open('way', local);
  const { task: made } = await send('/tasks', {
    text: ' Call Ada @tomorrow ',
    subtasks: [{ text: 'Find the number @today' }, { text: 'Tea', dueDate: null, done: true }],
  });
  expect(made).toMatchObject({ text: 'Call Ada', dueDate: '2026-09-19', done: false, order: -1 });
  expect(made.partition).toBe('brain-dump-primary');
  // The device sends its old lists without having seen the new task. Accepting them could drop
  // that task, so the whole patch is refused.
  const unaware = await device.rpc('patch_sync_data', { p_patch: local });
  expect(unaware.error?.message).toBe('sync_version_unseen');
  const [number, tea] = made.subtasks;
  expect([number.dueDate, tea.dueDate, tea.done]).toEqual(['2026-09-18', null, true]);

  // Subtasks are matched by their id: the first is changed, the second removed, and the one
  // without an id is added.
  const { task: edited } = await send(
    `/tasks/${made.id}`,
    {
      expectedUpdatedAt: made.updatedAt,
      dueDate: null,
      subtasks: [{ id: number.id, done: true }, { id: tea.id, deleted: true }, { text: 'Milk' }],
    },
    'PATCH',
  );
  expect(edited).toMatchObject({ text: 'Call Ada', dueDate: null, done: false });
  const { text, dueDate } = number;
  // The number's text and date weren't sent and have to stay as they were.
  expect(edited.subtasks).toMatchObject([{ text, dueDate, done: true }, { text: 'Milk' }]);

  const archive = (expectedUpdatedAt: string) =>
    send(`/tasks/${made.id}/archive`, { expectedUpdatedAt });
  expect(await archive(edited.updatedAt)).toEqual({ error: 'task_not_complete' });
  // Keeps the state in which the task is still active, for the merge at the end.
  const before = await merge(device, local);
  const { task: done } = await send(`/tasks/${made.id}/complete`, {
    expectedUpdatedAt: edited.updatedAt,
  });
  // `done=true` arrives as text and has to become a boolean to fit the filter.
  expect((await read('/tasks?done=true')).tasks).toEqual([done]);
  const { task: archived } = await archive(done.updatedAt);
  // `source: 'archived'` leads this PATCH to the tool for archived tasks, where `liked` is the
  // field that changes.
  const liked = { source: 'archived', liked: true, expectedUpdatedAt: archived.updatedAt };
  await send(`/tasks/${made.id}`, liked, 'PATCH');
  const gone = { deleted: true, expectedUpdatedAt: LONG_AGO };
  // Encoded, the slash becomes `%2F`, so the id remains one part of the path and is decoded after
  // the path has been matched.
  const cancelled = await send(`/tasks/${encodeURIComponent('a/b ü')}`, gone, 'PATCH');
  expect(cancelled.task).toMatchObject({ id: 'a/b ü', deleted: true });

  // The device still holds both tasks as active. After merging, each must stand in its new list
  // alone, and the untouched task 1 must remain.
  const merged = await merge(device, before);
  expect(merged).toMatchObject({
    'nefo-tasks': [task(1)],
    'nefo-archived-tasks': [{ id: made.id, text: 'Call Ada', done: true, liked: true }],
    'nefo-cancelled-tasks': [{ id: 'a/b ü', cancelledAt: expect.anything() }],
  });
  expect(merged['nefo-tasks']).toHaveLength(1);
  // Asking for more lists makes each task name its own, with active tasks first.
  const all = await read('/tasks?includeArchived=true&includeCancelled=true');
  expect(all.tasks.map(({ id, source }: Values) => [id, source])).toEqual([
    [1, 'active'],
    [made.id, 'archived'],
    ['a/b ü', 'cancelled'],
  ]);
});

test('an outline becomes tasks, all or none', async () => {
  const { read, send } = await open('outline');
  // The field `input` makes this an import. The `subtaskInput` goes to the last task, its empty
  // line is skipped, and `[x]` marks a step as done.
  const { tasks } = await send('/tasks', {
    input: 'Shop @tomorrow\n- milk\nPack',
    subtaskInput: 'socks\n\n- [x] tent',
  });
  const outline = tasks.map(({ text, subtasks }: { text: string; subtasks: Values[] }) => [
    text,
    ...subtasks.map((step) => [step.text, step.done]),
  ]);
  expect(outline).toEqual([
    ['Shop', ['milk', false]],
    ['Pack', ['socks', false], ['tent', true]],
  ]);
  const page = await read('/tasks?limit=1&offset=0');
  // One task was skipped or shown out of two, so the next page starts at 1.
  expect(page).toEqual({ tasks: [tasks[0]], total: 2, nextOffset: 1 });
  const { task: newest } = await send('/tasks', { text: 'Rest' });
  // A new task goes to the top, while those of an outline keep the order of their lines.
  expect((await read('/tasks')).tasks).toEqual([newest, ...tasks]);
  // The 51 lines are one task too many. The total of 3 in the next check shows that none of them
  // was stored.
  expect(await send('/tasks', { input: 'x\n'.repeat(51) })).toEqual({ error: 'too_many_tasks' });
  expect(await read('/tasks?limit=1&offset=2')).toMatchObject({ total: 3, nextOffset: null });
});

// The texts mean "today" and "3 pm". At 16:30 UTC it is already 00:30 on the 19th in Shanghai,
// where 3 pm is 07:00 UTC, but 09:30 on the 18th in Los Angeles, where it is 22:00 UTC. Without a
// zone, UTC counts. In London, 3 pm has to use the offset of that hour: with the one in force at
// the time of the request, it would come out as 14:00 UTC.
test.each([
  ['2026-09-18T16:30:00Z', 'Asia/Shanghai', ['2026-09-19', '2026-09-19T07:00:00.000Z']],
  ['2026-09-18T16:30:00Z', 'America/Los_Angeles', ['2026-09-18', '2026-09-18T22:00:00.000Z']],
  ['2026-09-18T16:30:00Z', undefined, ['2026-09-18', '2026-09-18T15:00:00.000Z']],
  // The clocks go back in the night before.
  ['2026-10-24T23:30:00Z', 'Europe/London', ['2026-10-25', '2026-10-25T15:00:00.000Z']],
])('at %s, dates in texts are those of %s', async (now, timeZone, expected) => {
  // The name becomes part of an email address, so slashes and colons are replaced.
  const { send } = await open(`zone-${timeZone}-${now}`.replace(/\W/g, '-'));
  vi.setSystemTime(now);
  const { task } = await send('/tasks', {
    text: '买菜 @今天',
    subtasks: [{ text: '开会 @下午3点' }],
    timeZone,
  });
  expect([task.dueDate, task.subtasks[0].dueDate]).toEqual(expected);
  // An outline goes through another tool than a single task, and has to read dates in the same
  // way.
  const { tasks } = await send('/tasks', { input: '买菜 @今天\n- 开会 @下午3点', timeZone });
  expect([tasks[0].dueDate, tasks[0].subtasks[0].dueDate]).toEqual(expected);
});

test('a card reaches the board with its tab, and from the trash it can come back', async () => {
  // Its 600 characters exceed the 500 that a list shows by default, and it has no `updatedAt`.
  const older = { id: 7, type: 'text', content: 'x'.repeat(600), createdAt: 1_788_000_000_000 };
  const archivedTab = { tabs: ['Old'], updatedAt: 1, _members: {} };
  // Card 8 has a text where a list of thoughts belongs. The archived tabs come in two forms, as an
  // object with a name and as a plain text, and both have to count.
  const { device, read, send } = await open('board', {
    'nefo-pasteboard': [older, { ...older, id: 8, partition: 'Gone', thoughts: 'damaged' }],
    'nefo-pasteboard-tabs': ['Old', 'Empty'],
    'nefo-pasteboard-archived-tabs': { ...archivedTab, tabs: [{ name: 'Old' }, 'Gone'] },
  });
  expect(await read('/board-items?tabsOnly=true')).toEqual({
    exportedAt: expect.any(String),
    tabs: ['Empty'],
  });
  const add = (body: object) => send('/board-items', { content: 'Read this', ...body });
  // Adding a card to an archived tab brings the tab back, as the list of tabs further down shows.
  const { item } = await add({ tab: 'Old', thought: 'Why?' });
  expect(item).toMatchObject({ partition: 'Old', thoughts: [{ content: 'Why?' }] });
  // A thought of mere spaces is dropped, and the card is still made.
  expect((await add({ tab: null, thought: ' ' })).item).not.toHaveProperty('thoughts');
  const { item: more } = await send(`/board-items/${item.id}/thoughts`, { content: 'Because.' });
  expect(more.thoughts).toMatchObject([{ content: 'Why?' }, { content: 'Because.' }]);

  // The stray text is kept as the first thought instead of being overwritten by the new one.
  const mended = (await send('/board-items/8/thoughts', { content: 'Still here' })).item;
  const thoughts = [{ content: 'damaged' }, { content: 'Still here' }];
  expect(mended).toMatchObject({ id: 8, partition: 'Gone', thoughts });

  const { tabs, items } = await read('/board-items');
  expect(tabs).toEqual(['Old', 'Empty']);
  // These are the two new cards and card 7. Card 8 is left out, as its tab is still archived.
  expect(items).toHaveLength(3);
  expect(items[2]).toMatchObject({ id: 7, updatedAt: null, tab: null, contentTruncated: true });
  expect(items[2].content).toHaveLength(500);
  // The search ignores case: `XXX` finds the card made of small letters.
  const full = await read('/board-items?includeFullContent=true&query=XXX&limit=1');
  expect(full.items[0].content).toBe(older.content);
  // `Old` holds one card, and its first thought serves as the preview, not the later "Because."
  expect(await read('/board-items?view=widget&tab=Old')).toEqual({
    items: [{ id: item.id, title: 'Read this', preview: 'Why?' }],
    total: 1,
  });
  // Leaves out card 7, which was made before that day.
  expect((await read(`/board-items?since=${DAY}`)).items).toHaveLength(2);

  // The device learns of the cards before they are deleted, so the merge below has something to
  // remove.
  const local = await merge(device, {});
  const remove = (id: unknown, expectedUpdatedAt: unknown) =>
    send(`/board-items/${id}/delete`, { expectedUpdatedAt });
  // The thought added later gave the card a newer time, so the one from its creation no longer
  // fits.
  expect(await remove(item.id, item.updatedAt)).toEqual({ error: 'version_conflict' });
  expect(await remove(item.id, more.updatedAt)).toEqual({ deleted: true, id: item.id });
  // Card 7 has no time of change, and null says that the client knows this.
  expect(await remove(7, null)).toEqual({ deleted: true, id: 7 });
  const merged = await merge(device, local);
  const ids = (key: string) => (merged[key] as Values[]).map(({ id }) => id);
  expect(ids('nefo-pasteboard')).not.toContain(item.id);
  // Deleted cards move to the recovery list, in the order in which they were deleted.
  expect(ids('nefo-board-recovery')).toEqual([item.id, 7]);
});

test('a card with pictures and many thoughts can be read and changed within the limits', async () => {
  // With one such picture as its content and one in each of 15 thoughts, the card holds about 6.4
  // million characters, far more than an answer should carry.
  const src = `data:image/webp;base64,${'A'.repeat(400_000)}`;
  const thoughts = Array.from({ length: 15 }, (_, id) => ({
    id: String(id),
    content: 'x'.repeat(10_000),
    images: [{ id: 'i', src }],
  }));
  const card = { id: 9, type: 'image', content: src, thoughts, updatedAt: LONG_AGO };
  const { ask, read, send } = await open('pictures', { 'nefo-pasteboard': [card] });
  const [shown] = (await read('/board-items?includeFullContent=true')).items;
  // Even with full content asked for, the picture is replaced by something short and the card says
  // that it was cut.
  expect([shown.contentTruncated, shown.content.length < 100]).toEqual([true, true]);

  const headers = { 'idempotency-key': 'once' };
  const add = () => ask({ path: '/board-items/9/thoughts', body: { content: 'New' }, headers });
  const { answer } = await add();
  // The repeated key brings back the first answer, and the thought isn't added again.
  expect((await add()).answer).toEqual(answer);
  await send('/board-items/9/delete', { expectedUpdatedAt: answer.item.updatedAt });
  // Looks into the table itself, because the answers of the API leave the pictures out.
  const { rows } = await backend.db.query<{ record: Values }>(
    "select record from tavrin.document_records where key = 'nefo-board-recovery' and id = '9'",
  );
  // The change and the deletion worked on the full record: all pictures are still there, and `New`
  // stands once after the 15 old thoughts.
  expect(rows[0]?.record).toMatchObject({
    content: src,
    thoughts: [...thoughts, { content: 'New' }],
  });
});

const DAY = '2026-09-18';

test('the search finds all kinds of records, and the day lists what is due', async () => {
  // Task 2 is due at 23:30 on the 17th two hours behind UTC, which is 01:30 on the 18th in UTC and
  // thus today. Task 4 is done and task 5 is due tomorrow, so neither may be listed.
  const { read } = await open('day', {
    'nefo-tasks': [
      task(1, { dueDate: DAY }),
      task(2, {
        dueDate: '2026-09-17T23:30:00-02:00',
        subtasks: [task(21, { text: 'Blue "ink"' })],
      }),
      task(3, { dueDate: '2026-09-17' }),
      task(4, { dueDate: '2026-09-17', done: true }),
      task(5, { dueDate: '2026-09-19' }),
    ],
    'nefo-archived-tasks': [task(6, { text: 'BLUE "INK"' })],
    'nefo-pasteboard': [{ id: 7, type: 'text', content: 'Write with blue "ink"' }],
    'nefo-cycle': { startDate: '2026-09-16', cycleLength: 28, periodLength: 5 },
  });
  // The quotes test that the query is taken literally. Task 2 is found through its subtask, and
  // task 6 in spite of its capitals.
  const { results } = await read(`/search?query=${encodeURIComponent('blue "ink"')}`);
  expect(results.map(({ type, item }: { type: string; item: Values }) => [type, item.id])).toEqual([
    ['task', 2],
    ['board', 7],
    ['task', 6],
  ]);
  const today = await read('/today-context');
  const ids = (tasks: Values[]) => tasks.map(({ id }) => id);
  expect([today.date, ids(today.tasks), ids(today.overdueTasks)]).toEqual([DAY, [1, 2], [3]]);
  // The 18th is day 3 of a cycle that began on the 16th, and so within its period of 5 days.
  expect(today).toMatchObject({
    recentBoardItems: [{ id: 7 }],
    cycle: { day: 3, phase: 'menstrual' },
  });
  // The snapshot asks for more keys than these. Those without data don't appear.
  const { snapshot } = await read('/snapshot');
  expect(Object.keys(snapshot.data).sort()).toEqual([
    'nefo-archived-tasks',
    'nefo-cycle',
    'nefo-pasteboard',
    'nefo-tasks',
  ]);
});

test('the same request twice is done once, and two at once are both done', async () => {
  const { ask, read } = await open('retry', { 'nefo-tasks': [task(1)] });
  const headers = { 'idempotency-key': 'once' };
  const add = (text: string, more = {}) => ask({ path: '/tasks', body: { text }, headers: more });
  // Both are sent before either is answered, so the second can't simply find a stored answer when
  // it starts.
  const [first, second] = await Promise.all([add('Milk', headers), add('Milk', headers)]);
  expect([second.status, second.answer]).toEqual([201, first.answer]);
  // The key belongs to the request it was first used for. With another text it is refused, rather
  // than answered with the task for `Milk`.
  expect(await add('Tea', headers)).toMatchObject({
    status: 409,
    answer: { error: 'idempotency_key_reused' },
  });

  const complete = () => ask({ path: '/tasks/1/complete', body: { expectedUpdatedAt: LONG_AGO } });
  // Both completions name the same version. One gets through and changes it, so the other has to
  // fail with 409, while the two new tasks don't disturb each other.
  const answers = await Promise.all([add('Tea'), add('Rice'), complete(), complete()]);
  expect(answers.map(({ status }) => status).sort()).toEqual([200, 201, 201, 409]);
  const { tasks } = await read('/tasks');
  // The refusal carries the task as it is now, so a client can try again without another read. New
  // tasks go to the top, which leaves task 1 last.
  expect(answers.find(({ status }) => status === 409)?.answer).toEqual({
    error: 'version_conflict',
    task: tasks.at(-1),
  });
  expect(tasks.map(({ text }: Values) => text).sort()).toEqual(['Milk', 'Rice', 'Task 1', 'Tea']);
  // Tasks made at the same moment must not share a place in the list.
  expect(new Set(tasks.map(({ order }: Values) => order)).size).toBe(4);
});

test('many writes at once all arrive, and each counts as one request', async () => {
  const { ask, read } = await open('burst');
  const { transaction } = backend.db;
  // Each transaction starts 10 ms late, which makes the nine requests overlap instead of running
  // one after another.
  const slow = vi.spyOn(backend.db, 'transaction').mockImplementation(async (act) => {
    await new Promise((resolve) => setTimeout(resolve, 10));
    // The method was taken off its object above, so it needs `backend.db` as its `this` again.
    return transaction.call(backend.db, act) as never;
  });
  const texts = Array.from({ length: 9 }, (_, index) => `Task ${index}`);
  await Promise.all(texts.map((text) => ask({ path: '/tasks', body: { text } })));
  slow.mockRestore();
  const { rows } = await backend.db.query(
    `select requests from tavrin.api_usage join auth.users on id = user_id
     where period = 'minute' and email = 'burst@x.example'`,
  );
  // Had any request been counted twice, for example because its write was tried again, this would
  // be more than 9.
  expect(rows).toEqual([{ requests: texts.length }]);
  const { tasks } = await read('/tasks');
  expect(tasks.map(({ text }: Values) => text).sort()).toEqual(texts);
});

test('a repeated read is answered with 304 unless that part of the data has changed', async () => {
  const { ask, send } = await open('etag', { 'nefo-pasteboard': [] });
  const first = await ask({ path: '/board-items' });
  const again = () =>
    ask({ path: '/board-items', headers: { 'if-none-match': first.headers.get('etag') ?? '' } });
  // A new task changes the account but not the board, so the tag of the board must stay the same.
  await send('/tasks', { text: 'Elsewhere' });
  // The time in `exportedAt` isn't part of the tag. Otherwise this would be a 200.
  expect(await again()).toMatchObject({ status: 304, answer: '' });
  await send('/board-items', { content: 'Here' });
  expect((await again()).answer.items).toHaveLength(1);
});

/**
 * This is as many subtasks as a task may have, so one more is refused. The first has the id 0,
 * which must not be taken for a missing one.
 */
const FULL = Array.from({ length: 30 }, (_, id) => task(id));
const VERSION = { expectedUpdatedAt: LONG_AGO };

test('a request that can’t be served is refused with a code and changes nothing', async () => {
  const { device, ask } = await open('wrong', {
    'nefo-tasks': [task(1), task(2, { subtasks: FULL })],
    'nefo-archived-tasks': [task(3)],
  });
  const before = await merge(device, {});
  const cases: [status: number, error: string, asked: Asked][] = [
    [400, 'missing_text', { path: '/tasks', body: {} }],
    [400, 'invalid_text', { path: '/tasks', body: { text: ' ' } }],
    [400, 'invalid_text', { path: '/tasks', body: { text: '@today' } }],
    [400, 'invalid_text', { path: '/tasks', body: { text: 'x'.repeat(5001) } }],
    [400, 'unknown_field', { path: '/tasks', body: { text: 'a', id: 5 } }],
    [400, 'unknown_field', { path: '/tasks', body: { text: 'a', requestId: '5' } }],
    [400, 'invalid_due_date', { path: '/tasks', body: { text: 'a', dueDate: '2026-02-30' } }],
    [400, 'invalid_due_date', { path: '/tasks', body: { text: 'a', dueDate: '2026-09-18T08:00' } }],
    [
      400,
      'missing_idempotency_key',
      { path: '/tasks', body: { text: 'a' }, headers: { 'idempotency-key': '' } },
    ],
    [
      400,
      'invalid_idempotency_key',
      { path: '/tasks', body: { text: 'a' }, headers: { 'idempotency-key': 'x'.repeat(129) } },
    ],
    [400, 'invalid_time_zone', { path: '/tasks', body: { text: 'a', timeZone: 'Asia/Atlantis' } }],
    [400, 'invalid_body', { path: '/tasks', body: [] }],
    [415, 'json_required', { path: '/tasks', body: '{' }],
    [
      415,
      'json_required',
      { path: '/tasks', body: '{}', headers: { 'content-type': 'text/plain' } },
    ],
    [413, 'request_too_large', { path: '/tasks', body: { text: 'x'.repeat(131_072) } }],
    [
      428,
      'missing_expected_updated_at',
      { path: '/tasks/1', method: 'PATCH', body: { done: true } },
    ],
    [409, 'version_conflict', { path: '/tasks/1/complete', body: { expectedUpdatedAt: null } }],
    [400, 'nothing_to_change', { path: '/tasks/1', method: 'PATCH', body: VERSION }],
    [
      400,
      'invalid_deleted',
      { path: '/tasks/1', method: 'PATCH', body: { ...VERSION, deleted: false } },
    ],
    [
      400,
      'unknown_field',
      { path: '/tasks/1', method: 'PATCH', body: { ...VERSION, deleted: true, done: true } },
    ],
    [
      400,
      'too_many_subtasks',
      { path: '/tasks/2', method: 'PATCH', body: { ...VERSION, subtasks: [{ text: 'a' }] } },
    ],
    [
      400,
      'invalid_subtasks',
      {
        path: '/tasks/2',
        method: 'PATCH',
        body: { ...VERSION, subtasks: [{ id: 0, deleted: true, text: 'a' }] },
      },
    ],
    [404, 'not_found', { path: '/tasks/3/complete', body: VERSION }],
    [404, 'not_found', { path: '/tasks/1/delete', body: VERSION }],
    [405, 'method_not_allowed', { path: '/tasks/1', body: VERSION }],
    [400, 'invalid_limit', { path: '/tasks?limit=0' }],
    [400, 'invalid_limit', { path: '/tasks?limit=501' }],
    [400, 'invalid_offset', { path: '/tasks?offset=-1' }],
    [400, 'invalid_source', { path: '/tasks?source=archived&includeArchived=true' }],
    [400, 'unknown_field', { path: '/tasks?__proto__=1' }],
    [400, 'invalid_view', { path: '/board-items?view=widget&includeFullContent=true' }],
    [400, 'invalid_since', { path: '/board-items?since=soon' }],
    [400, 'missing_query', { path: '/search' }],
    [404, 'image_not_found', { path: '/board-items/1/image' }],
  ];
  for (const [status, error, asked] of cases) {
    const { status: given, answer } = await ask(asked);
    // The request is part of both sides, so that a failure shows which case it was.
    expect([given, answer.error, asked]).toEqual([status, error, asked]);
  }
  // One comparison at the end covers all cases: a refused request that had stored something would
  // show here.
  expect(await merge(device, {})).toEqual(before);
});

test('a key opens its own account, until it is replaced', async () => {
  const mine = await open('mine', { 'nefo-tasks': [task(1)] });
  const other = await open('other');
  expect((await other.read('/tasks')).tasks).toEqual([]);
  // The task of the other account looks as if it didn't exist, so the answer doesn't give away
  // that it does.
  expect(await other.send('/tasks/1/complete', VERSION)).toEqual({ error: 'not_found' });
  const newer = await mine.manage('rotate');
  const use = async (token: string) => (await request(token, { path: '/tasks' })).status;
  // A new key ends the old one at once. An empty key is refused in the same way as one that is no
  // longer valid.
  expect([await use(mine.token), await use(newer), await use('')]).toEqual([401, 200, 401]);
  await mine.manage('revoke');
  expect(await use(newer)).toBe(401);
});

test('answers are kept for a week for repeated requests, unless the key is revoked', async () => {
  const older = await open('older');
  const revoked = await open('revoked');
  const newer = await open('newer');
  // Stores an answer with this word for each account, which the query below then looks for.
  for (const { send } of [older, revoked, newer]) await send('/tasks', { text: 'Secret' });
  const findKept = async () => {
    const { rows } = await backend.db.query<{ name: string }>(
      `select split_part(email, '@', 1) as name
       from tavrin.api_answers join auth.users on id = user_id
       where answer::text like '%Secret%' order by name`,
    );
    return rows.map(({ name }) => name);
  };
  expect(await findKept()).toEqual(['newer', 'older', 'revoked']);
  // Revoking removes the kept answers along with the key, since they contain the user's data.
  await revoked.manage('revoke');
  expect(await findKept()).toEqual(['newer', 'older']);

  // Moves the answer past the week, instead of changing the clock for all accounts.
  await backend.db.exec(`
    update tavrin.api_answers set answered_at = now() - interval '8 days'
    where user_id = (select id from auth.users where email = 'older@x.example')`);
  // A request from another account is enough to clear answers that are too old.
  await newer.read('/tasks');
  expect(await findKept()).toEqual(['newer']);
});

test('requests over a limit are refused until the next period, also with another key', async () => {
  // All 90 tasks fit into the default limit of 100, but their 450,000 characters are too much for
  // one answer. Ten of them pass.
  const { manage, read } = await open('limits', {
    'nefo-tasks': Array.from({ length: 90 }, (_, id) => task(id, { text: 'x'.repeat(5000) })),
  });
  // The change is put into the SQL as it stands, because it may refer to other columns, as in
  // `max_requests = requests`.
  const set = (change: string, period: string) =>
    backend.db.query(
      `update tavrin.api_usage set ${change} where period = $1 and user_id = (
         select id from auth.users where email = 'limits@x.example'
       )`,
      [period],
    );
  expect(await read('/tasks')).toEqual({ error: 'response_too_large' });
  expect((await read('/tasks?limit=10')).tasks).toHaveLength(10);

  // Sets the limit to what has been used already, so the next request is one too many.
  await set('max_requests = requests', 'minute');
  // Usage is counted for the user and not for the key, so a new key doesn't start afresh.
  const token = await manage('rotate');
  const refused = await request(token, { path: '/tasks?limit=1' });
  expect([refused.status, refused.answer]).toEqual([429, { error: 'limit_reached' }]);
  expect(Number(refused.headers.get('retry-after'))).toBeLessThanOrEqual(60);
  // Moves the start of the period back by its full length, so that the next request opens a new
  // one.
  await set("started_at = started_at - interval '1 minute', max_requests = 60", 'minute');
  const use = async (asked: Asked) => (await request(token, asked)).status;
  expect(await use({ path: '/tasks?limit=1' })).toBe(200);

  // Snapshots have a limit of their own, counted by the day.
  await set('max_snapshots = 0', 'day');
  expect(await use({ path: '/snapshot' })).toBe(429);
  // The limit allows to begin the change, but not to answer it. Then nothing is stored either.
  await set('max_bytes = bytes + 20000', 'day');
  expect(await use({ path: '/tasks', body: { text: 'y'.repeat(5000) } })).toBe(429);
  await set('max_bytes = null', 'day');
  // The total is still 90, so the task whose answer was refused wasn't kept.
  expect((await request(token, { path: '/tasks?limit=1' })).answer.total).toBe(90);
});

test('a private image gets an address for five minutes, and only for its owner', async () => {
  const { device, read } = await open('image');
  const { data } = await device.auth.getUser();
  // The path starts with the id of the user who owns the file.
  const path = `${data.user?.id}/${crypto.randomUUID()}.png`;
  const file = new Blob([new Uint8Array([7])], { type: 'image/png' });
  await device.storage.from('user-uploads-metered').upload(path, file);
  const card = { id: 1, type: 'image', content: path, isUpload: true };
  await device.rpc('patch_sync_data', { p_patch: { 'nefo-pasteboard': [card] } });

  const { url, expiresAt } = await read('/board-items/1/image');
  // This holds to the millisecond only while the clock stands still between the two readings.
  expect(expiresAt).toBe(Date.now() + 300_000);
  // Sends no key: the signature in the address has to be enough.
  const load = (address: string) => backend.handler(new Request(address));
  expect([...new Uint8Array(await (await load(url)).arrayBuffer())]).toEqual([7]);
  // The time is part of what was signed, so a later one can't be put in its place.
  expect((await load(url.replace(/expiresAt=\d+/, `expiresAt=${expiresAt + 1}`))).status).toBe(404);
  const limit = (most: number | null) =>
    backend.db.query('update tavrin.api_usage set max_requests = $1 where user_id = $2', [
      most,
      data.user?.id,
    ]);
  await limit(0);
  // Opening the address is charged to the owner of the picture, so the owner's limit applies
  // although no key was sent.
  expect((await load(url)).status).toBe(429);
  await limit(null);
  vi.setSystemTime(expiresAt + 1);
  expect((await load(url)).status).toBe(404);
  // The stranger's card names the same path. That alone must not give access to a file of another
  // user.
  const stranger = await open('stranger', { 'nefo-pasteboard': [card] });
  expect(await stranger.read('/board-items/1/image')).toEqual({ error: 'image_not_found' });
});

test('an assistant uses the same tools, limits and answers', async () => {
  const { token, manage, read } = await open('assistant');
  const address = new URL('http://backend.example/functions/v1/tasks-api/mcp');
  const headers: Record<string, string> = { authorization: `Bearer ${token}` };
  const connect = async () => {
    const client = new Client({ name: 'test', version: '1' });
    // Hands the client's requests to the handler directly, so the real MCP client is tested
    // without a network.
    const network = (url: string | URL, init?: RequestInit) =>
      backend.handler(new Request(url, init));
    const transport = new StreamableHTTPClientTransport(address, {
      requestInit: { headers },
      fetch: network,
    });
    await client.connect(transport as Parameters<Client['connect']>[0]);
    return client;
  };
  const client = await connect();
  // Tools answer with JSON in a text, and refusals come the same way, so both can be compared as
  // objects.
  const call = async (name: string, given: object) => {
    const { content } = await client.callTool({ name, arguments: { ...given } });
    return JSON.parse((content as { text: string }[])[0]?.text ?? '');
  };
  expect(client.getServerVersion()).toEqual({ name: 'tavrin', version: '1.1.0' });
  expect((await client.listTools()).tools).toHaveLength(16);

  // Here the error names `requestId`, the tool's own field. A web request would be told about its
  // header instead.
  expect(await call('create_task', { text: 'Tea' })).toEqual({ error: 'missing_request_id' });
  const { task } = await call('create_task', { text: 'Tea', requestId: '1' });
  // The repeated id gives the first task again and makes no second one.
  expect(await call('create_task', { text: 'Tea', requestId: '1' })).toEqual({ task });
  const step = { id: task.id, expectedUpdatedAt: task.updatedAt };
  expect(await call('archive_task', { ...step, requestId: '2' })).toEqual({
    error: 'task_not_complete',
  });
  // The refused archiving changed nothing, so the version in `step` still fits.
  await call('complete_task', { ...step, requestId: '3' });
  // Both ways lead to the same tool and have to give equal answers.
  expect(await read('/tasks')).toEqual(await call('list_tasks', {}));
  expect(await call('read_file', {})).toEqual({ error: 'unknown_tool' });

  const PING = '{"jsonrpc":"2.0","id":1,"method":"ping"}';
  const ask = async (method: string, origin: string, message = PING) => {
    // A Request may not have a body with GET, so the message is sent with POST alone.
    const body = method === 'POST' ? message : null;
    const accept = 'application/json, text/event-stream';
    const more = { ...headers, origin, accept, 'content-type': 'application/json' };
    return (await backend.handler(new Request(address, { method, headers: more, body }))).status;
  };
  const allowed = 'https://assistant.example';
  // The key is valid here, so the refusal is due to the origin.
  expect(await ask('POST', 'https://elsewhere.example')).toBe(403);
  expect([await ask('POST', allowed), await ask('OPTIONS', allowed)]).toEqual([200, 204]);
  expect([await ask('GET', allowed), await ask('DELETE', allowed)]).toEqual([405, 405]);
  // Several messages in one array are refused, even if each would be fine by itself.
  expect(await ask('POST', allowed, `[${PING}]`)).toBe(400);

  await manage('revoke');
  // The connected client loses access too, as the key is checked with each request and not just on
  // connecting.
  await expect(call('list_tasks', {})).rejects.toThrow('invalid_key');
  await expect(connect()).rejects.toThrow('invalid_key');
});

// A key from the set of secret keys comes first and is sent as `apikey` alone. The service role
// key is used if there is no such set, and is sent as a bearer token as well.
test.each([
  [
    { SUPABASE_SECRET_KEYS: '{"default":"sb_secret_1"}', SUPABASE_SERVICE_ROLE_KEY: 'a.b.c' },
    { apikey: 'sb_secret_1' },
  ],
  [{ SUPABASE_SERVICE_ROLE_KEY: 'a.b.c' }, { apikey: 'a.b.c', authorization: 'Bearer a.b.c' }],
])('a project with the keys %j is asked with the headers %j', async (keys, expected) => {
  // A Map has a `get` like that of `Deno.env`, which is what readProjectKey reads from.
  const environment = new Map(Object.entries(keys));
  // Stands in for the network and records how it was called, so the headers can be read
  // afterwards.
  const asked = vi.fn(async (..._request: Parameters<typeof fetch>) => Response.json({}));
  const project = {
    url: 'http://backend.example',
    serviceKey: readProjectKey(environment, 'SUPABASE_SECRET_KEYS', 'SUPABASE_SERVICE_ROLE_KEY'),
    fetch: asked,
  };
  await askProject(project, '/rest/v1/');
  expect(asked.mock.lastCall?.[1]?.headers).toEqual({
    'content-type': 'application/json',
    ...expected,
  });
});
