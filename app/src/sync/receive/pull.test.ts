/*
 * Runs two devices of one account against a backend: `there` pushes, `here` pulls, and the tests
 * look at what `here` then has in storage and still marks as unsent. The backend starts once for
 * the file, while openDevices signs in with a new account each time, so the tests don't meet each
 * other's tasks. Requests of `here` pass through `network`, where a test can count them, damage
 * the answers or let something happen in the middle of a download.
 */
import type { Session } from '@supabase/supabase-js';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startBackend } from '../../../../dev/backend/startBackend';
import { openSyncDevice } from '../../../../tests/syncDevice';
import type { SyncedStorageKey } from '../../storage/syncKeys';
import { stampBoardItem } from '../../utils/boardSync';

type Handler = (request: Request) => Promise<Response>;

let backend: Awaited<ReturnType<typeof startBackend>>;
beforeAll(async () => {
  backend = await startBackend();
});
afterAll(() => backend.close());

/**
 * Minutes from now, so that a test can decide which edit is the newer one: at(6) beats at(5), and
 * at(-300) lies five hours back.
 */
const at = (minute: number) => new Date(Date.now() + minute * 60_000).toISOString();
const task = (id: number | string, minute = 0, text = `Task ${id}`) => ({
  id,
  text,
  order: Number(id) || 0,
  updatedAt: at(minute),
});
const card = (id: number, content = `Card ${id}`) =>
  stampBoardItem(undefined, {
    id,
    type: 'text',
    content,
    thoughts: [],
    createdAt: at(0),
    updatedAt: at(0),
  });

/** The second device's network is in the test's hand. */
async function openDevices() {
  const email = `${crypto.randomUUID()}@x.example`;
  // `answer` is looked up anew for each request, so a test can exchange it even while a pull runs.
  // `sent` counts the characters of the answers, not of what the device uploads.
  const network = { answer: backend.handler as Handler, requests: [] as string[], sent: 0 };
  const client = await backend.signIn(email, async (request) => {
    network.requests.push(request.url.split('/').at(-1) ?? '');
    const response = await network.answer(request);
    // A body can be read only once, so the count takes a clone and leaves the original to the
    // client.
    network.sent += (await response.clone().text()).length;
    return response;
  });
  const here = await openSyncDevice(client);
  const there = await openSyncDevice(await backend.signIn(email));
  return { here, there, network };
}

type Device = Awaited<ReturnType<typeof openSyncDevice>>;

async function send(device: Device, values: Partial<Record<SyncedStorageKey, unknown>>) {
  for (const [key, value] of Object.entries(values)) device.write(key as SyncedStorageKey, value);
  expect(await device.engine.push()).toEqual({ success: true });
}

/**
 * Without allowDirty, pull returns undefined as soon as something is unsent, and the tests with
 * local edits would merge nothing.
 */
const pull = (device: Device) => device.engine.pull({ allowDirty: true });

test('after the first download, only what is new travels', async () => {
  const { here, there, network } = await openDevices();
  const tasks = Array.from({ length: 300 }, (_, id) => task(id + 1));
  await send(there, { 'nefo-tasks': tasks, 'nefo-pasteboard': [card(1), card(2)] });
  expect(await here.engine.pull()).toMatchObject({ success: true, hasChanges: true });
  expect(here.read('nefo-tasks')).toEqual(tasks);
  expect(here.engine.context.localDirtyRef.current).toBe(false);

  network.requests = [];
  expect(await here.engine.pull()).toMatchObject({ success: true, hasChanges: false });
  expect(network.requests).not.toContain('pull_sync_page');

  await send(there, { 'nefo-tasks': [...tasks.slice(1), task(1, 5, 'New')] });
  // Both devices edit the same list, but different records of it: task 1 there, task 300 here.
  // Neither edit may replace the other.
  here.write('nefo-tasks', [...tasks.slice(0, 299), task(300, 6, 'Mine')]);
  network.sent = 0;
  expect(await pull(here)).toMatchObject({ success: true, hasChanges: true });
  // 300 tasks of more than 70 characters each come to over 20,000, so an answer below 3000 can't
  // hold the whole list.
  expect(network.sent).toBeLessThan(3000);
  const texts = here.read('nefo-tasks').map(({ text }: { text: string }) => text);
  expect(texts).toEqual(expect.arrayContaining(['New', 'Mine']));
  // 'Mine' is not in the cloud yet, so the list has to stay marked although the pull succeeded.
  expect([...here.engine.context.dirtyKeysRef.current]).toEqual(['nefo-tasks']);

  await here.engine.push();
  await pull(there);
  expect(there.read('nefo-tasks')).toEqual(here.read('nefo-tasks'));
  expect(there.engine.context.localDirtyRef.current).toBe(false);
});

test('what a closed window had no time to send is found and sent by the next one', async () => {
  const { here, there } = await openDevices();
  await send(there, { 'nefo-tasks': [task(1)], 'nefo-show-reframer': true });
  await pull(here);
  here.write('nefo-tasks', [task(1), task(2)]);
  here.write('nefo-saved-layouts', [{ id: 'layout-1', name: 'Mine', updatedAt: at(0) }]);
  here.write('nefo-archived-tasks', [task(4)]);
  // Now the cloud has a task 3 that the closed window never saw, so its list can't simply be
  // uploaded over the cloud's: tasks 1, 2 and 3 must all remain.
  await send(there, { 'nefo-tasks': [task(1), task(3)] });

  // The new engine gets the stored texts but not the dirty keys that the old one holds in memory.
  // It has to find the three changed lists by comparison.
  const next = await openSyncDevice(here.engine.context.host.supabase as never, here.texts);
  await next.engine.syncNow({ startup: true });
  await pull(there);
  expect(there.read('nefo-tasks')).toHaveLength(3);
  expect(there.read('nefo-saved-layouts')).toHaveLength(1);
  expect(there.read('nefo-archived-tasks')).toHaveLength(1);
  expect(next.engine.context.localDirtyRef.current).toBe(false);
});

test('what the user changes while a pull runs is merged as well', async () => {
  const { here, there } = await openDevices();
  await send(there, { 'nefo-tasks': [task(1)] });
  let last = 100;
  const typing = setInterval(() => {
    // Reading and writing happen without a pause between them, so the pull can't store a merged
    // list in the middle and have it overwritten. Before the download is stored there is no list
    // yet, hence the empty one.
    here.write('nefo-tasks', [...(here.read('nefo-tasks') ?? []), task(++last)]);
  }, 1);
  await pull(here);
  clearInterval(typing);
  const ids = here.read('nefo-tasks').map(({ id }: { id: number }) => id);
  // With `last` at 103, three tasks were typed: 101, 102 and 103.
  const typed = Array.from({ length: last - 100 }, (_, index) => 101 + index);
  expect(ids).toEqual(expect.arrayContaining([1, ...typed]));
  expect(here.engine.context.localDirtyRef.current).toBe(true);
});

test('a list that was changed during the download is asked for anew', async () => {
  const { here, there, network } = await openDevices();
  const thought = (id: string, order: number) => ({ id, neg: 'A', pos: 'B', order });
  await send(there, { 'nefo-reframer-thoughts-v7': [thought('a', 0)], 'nefo-tasks': [task(1)] });
  await pull(here);
  await send(there, { 'nefo-tasks': [task(1), task(2)] });
  network.answer = async (request) => {
    if (request.url.endsWith('pull_sync_page')) {
      // Set back first, so that the change happens during the first page only and the second
      // request finds the device at rest.
      network.answer = backend.handler;
      here.write('nefo-reframer-thoughts-v7', [thought('a', 0), thought('b', 1)]);
    }
    return backend.handler(request);
  };
  network.requests = [];
  await pull(here);
  expect(network.requests.filter((name) => name === 'pull_sync_page')).toHaveLength(2);
  expect(here.read('nefo-reframer-thoughts-v7')).toHaveLength(2);
  // Task 2 came from the cloud and needs no upload. Thought 'b' exists only here.
  expect([...here.engine.context.dirtyKeysRef.current]).toEqual(['nefo-reframer-thoughts-v7']);
});

test.each<[string, string, (device: Device) => unknown]>([
  [
    'account_changed',
    'somebody else has signed in',
    async ({ engine }) => {
      // The client of `here` gets the session of another account, while the pull goes on for the
      // user it began with.
      const { data } = await (await backend.signIn('eve@x.example')).auth.getSession();
      await engine.context.host.supabase.auth.setSession(data.session as Session);
    },
  ],
  [
    'account_changed',
    'somebody else has taken this device',
    ({ texts }) => texts.set('nefo-sync-owner', 'x'),
  ],
  [
    'local_cleared',
    'the user has just cleared it',
    ({ texts }) => texts.set('nefo-sync-local-cleared-at', '5'),
  ],
  [
    'account_changed',
    'sync was switched off',
    (device) => Object.assign(device, { isSyncEnabled: false }),
  ],
])('a download ends with %s and stores nothing when %s', async (reason, _why, change) => {
  const { here, there, network } = await openDevices();
  await send(there, { 'nefo-tasks': [task(1)] });
  network.answer = async (request) => {
    // By now pull has passed its checks at the start, so only the watch that it calls along the
    // way can notice the change. The answer itself is intact, which means that nothing but this
    // watch keeps it out of storage.
    if (request.url.endsWith('pull_sync_page')) await change(here);
    return backend.handler(request);
  };
  expect(await pull(here)).toEqual({ success: false, reason });
  expect(here.read('nefo-tasks')).toBeNull();
});

test('nothing is lost here or there by answers that are cut or damaged', async () => {
  const { here, there, network } = await openDevices();
  await send(there, { 'nefo-tasks': [task(1)] });
  here.write('nefo-tasks', [task(2)]);
  // A failed pull may leave one trace, the time since when it fails. Everything else, the unsent
  // task 2 included, has to be the same to the letter.
  const before = new Map([...here.texts, ['nefo-sync-failed-since', at(0)]]);
  // The first two are no longer valid JSON, the next two are valid but empty, and the last two
  // lack one name that the reader needs. `replace` with a string changes only the first
  // occurrence, so the rest of the answer still looks right.
  const damages: ((text: string) => string)[] = [
    (text) => text.slice(0, text.length / 2),
    (text) => text.slice(0, -1),
    () => 'null',
    () => '{}',
    (text) => text.replace('"data"', '"date"'),
    (text) => text.replace('"updated_at"', '"then"'),
  ];
  for (const damage of damages) {
    network.answer = async (request) => {
      const response = await backend.handler(request);
      return request.url.endsWith('pull_sync_page')
        ? new Response(damage(await response.text()), response)
        : response;
    };
    // 'if_changed' holds back the message that nothing is new, but not errors: pull shows a toast
    // for these with any truthy `notify`. So there is one for each damage.
    await here.engine.pull({ allowDirty: true, notify: 'if_changed' });
    expect(here.texts).toEqual(before);
  }
  expect(here.toasts).toHaveLength(damages.length);
  // An empty body brings no message, details or code, so pull falls back to its last choice,
  // 'unknown_error'.
  network.answer = async () => new Response('', { status: 400 });
  await here.engine.pull({ allowDirty: true, notify: true });
  // A code, which the toast puts into the user's language.
  expect(here.toasts.at(-1)).toMatchObject({ reason: 'unknown_error' });
  network.answer = backend.handler;
  await pull(here);
  expect(here.read('nefo-tasks')).toHaveLength(2);
});

/** So long that a new device stores it by itself, before all else. */
const longArchive = [task(3, 0, 'Long '.repeat(200_000))];

// The two keys fail at different moments. The long archive is stored ahead of the rest, so when
// 'nefo-tasks' finds no room, the archive is already in storage and has to be taken out again.
test.each<SyncedStorageKey>(['nefo-archived-tasks', 'nefo-tasks'])(
  'without room for %s, all stays as it was until there is some',
  async (fullKey) => {
    const { here, there } = await openDevices();
    await send(there, { 'nefo-tasks': [task(1), task(2)], 'nefo-archived-tasks': longArchive });
    here.write('nefo-cancelled-tasks', [task(4)]);
    const before = new Map([...here.texts, ['nefo-sync-failed-since', at(0)]]);
    const { setItem } = here.storage;
    // Only writes of this one key fail, so putting back the former texts still works.
    here.storage.setItem = (key, text) => {
      if (key === fullKey) throw new DOMException('Full', 'QuotaExceededError');
      setItem(key, text);
    };
    const result = await here.engine.pull({ allowDirty: true, notify: true });
    expect(result).toEqual({ success: false, reason: 'download_error' });
    expect(here.toasts).toMatchObject([{ kind: 'error', direction: 'pull', isFull: true }]);
    expect(here.texts).toEqual(before);

    here.storage.setItem = setItem;
    await pull(here);
    expect(here.read('nefo-archived-tasks')).toHaveLength(1);
  },
);

test('what the user changes after the archive was stored, but nothing else yet, is kept', async () => {
  const { here, there } = await openDevices();
  await send(there, { 'nefo-archived-tasks': longArchive, 'nefo-tasks': [task(1)] });
  const { setItem } = here.storage;
  // Empty until the archive is stored. If that never happened, the check for 'nefo-tasks' would
  // pass by itself, but the one for the owner would fail.
  let before = new Map<string, string>();
  here.storage.setItem = (key, text) => {
    setItem(key, text);
    if (key !== 'nefo-archived-tasks') return;
    // A microtask runs when the current synchronous code has ended. The copy thus shows what a
    // page would find that closed right after this step, and the edit falls between the archive
    // and the other lists.
    queueMicrotask(() => {
      before = new Map(here.texts);
      here.write('nefo-tasks', [task(2)]);
    });
  };
  await pull(here);
  expect(before.has('nefo-tasks')).toBe(false);
  // If this user signed out now, the next one must not take the archive for their own.
  expect(before.get('nefo-sync-owner')).toBe(here.engine.context.host.userId);
  expect(here.read('nefo-tasks')).toHaveLength(2);
  expect(here.read('nefo-archived-tasks')).toEqual(longArchive);
  expect([...here.engine.context.dirtyKeysRef.current]).toEqual(['nefo-tasks']);
});

test('what was deleted here stays deleted, also when the other clock is ahead', async () => {
  const { here, there } = await openDevices();
  there.now = () => Date.now() + 5 * 3_600_000;
  // 300 minutes are the five hours by which the other clock is ahead, so the value looks newer
  // than its deletion here. If times alone decided, the cycle would come back.
  const cycle = { cycleLength: 30, updatedAt: at(300) };
  await send(there, { 'nefo-cycle': cycle, 'nefo-tasks': [task(1)] });
  await pull(here);
  here.write('nefo-cycle', null);
  // Gives the next pull something to download, or it would end before the merge that could bring
  // the cycle back.
  await send(there, { 'nefo-tasks': [task(2)] });
  await pull(here);
  expect(here.read('nefo-cycle')).toBeNull();
  await here.engine.push();
  await pull(there);
  expect(there.read('nefo-cycle')).toBeNull();
});

test('an account whose data got lost gets it back from this device', async () => {
  const { here, there } = await openDevices();
  // On a plain object, assigning to '__proto__' sets the prototype instead of adding an entry, so
  // a merge that keeps records by id that way would lose this task.
  await send(there, { 'nefo-tasks': [task('__proto__')], 'nefo-show-reframer': true });
  await pull(here);
  // Goes past the sync procedures, so this device still has its notes of an earlier pull while the
  // cloud has no documents.
  await backend.db.query('delete from tavrin.documents');
  // When the download finds nothing, offerAll drops those notes and marks each synced key that has
  // a text, provided that this user owns the stored data.
  await here.engine.syncNow();
  there.texts.clear();
  // `true` stands for force, which skips the question whether there is news and the check for
  // unsent changes.
  await there.engine.pull(true);
  expect(there.read('nefo-tasks')).toEqual(here.read('nefo-tasks'));
  expect(there.read('nefo-show-reframer')).toBe(true);
});

test('a task whose deletion there is older than its last edit comes back to all devices', async () => {
  const { here, there } = await openDevices();
  await send(there, { 'nefo-tasks': [task(1), task(2)] });
  await pull(here);
  // The mark says that task 1 was deleted five hours ago, but its last edit is from just now, so
  // the edit wins.
  const mark = { 'nefo-tasks': { 1: at(-300) } };
  await send(there, { 'nefo-tasks': [task(2)], 'nefo-deleted-ids': mark });
  // Keeping task 1 here is not enough. It also has to be uploaded again, or the pull there would
  // find one task.
  await here.engine.syncNow();
  await pull(there);
  expect(there.read('nefo-tasks')).toHaveLength(2);
});
