/*
 * Tests how a pull is downloaded in pages: what has arrived is stored, so that another window can
 * go on from there, and long texts that the device already has are put back from its own data. The
 * first tests use the real backend and signed-in devices, the later ones feed handmade pages
 * through a fake `rpc`. The records of the store carry a download from one downloader to the next
 * until it is acknowledged or cleared.
 */
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { startBackend } from '../../../../dev/backend/startBackend';
import { sha256Hex } from '../known/syncHashes';
import type { SyncPullRequest, SyncStringRef } from '../known/wireRecords';
import { createSyncDownloader } from './createSyncDownloader';

const EVERYTHING: SyncPullRequest = {
  hashes: null,
  repair_ids: [],
  force_board: false,
  local_ids: [],
  item_ids: {},
};

/** A store that outlives the windows of a test. */
function createStore() {
  const records = new Map<string, unknown>();
  return {
    records,
    // Values are cloned on the way in and out, as IndexedDB does. Otherwise a downloader could
    // change a stored record without writing it, and a test of resuming would pass by mistake.
    get: async (key: string) => structuredClone(records.get(key)),
    set: async (key: string, value: unknown) => records.set(key, structuredClone(value)),
    delete: async (key: string) => records.delete(key),
  };
}

describe('with the real backend', () => {
  type Backend = Awaited<ReturnType<typeof startBackend>>;
  type Device = Awaited<ReturnType<Backend['signIn']>>;
  type Load = ReturnType<typeof createSyncDownloader>['load'];

  let backend: Backend;
  beforeAll(async () => {
    backend = await startBackend();
  });
  afterAll(() => backend.close());

  const getCalls = (device: Device): Parameters<Load>[2] => ({
    rpc: (given) => device.rpc('pull_sync_page', given),
    checkSync: (given) => device.rpc('check_sync', given),
  });

  test('a download that is cut goes on in the next window, and an outdated one begins again', async () => {
    const laptop = await backend.signIn('cut@x.example');
    // How much of each of the next answers arrives, from none to all of it.
    const cuts = [1, 0.5, 0, 0.999];
    // Collects the offsets of all page requests, whichever window sends them. Other calls, such as
    // `check_sync`, are not noted.
    const asked: unknown[] = [];
    const phone = await backend.signIn('cut@x.example', async (request) => {
      if (!request.url.endsWith('/pull_sync_page')) return backend.handler(request);
      asked.push((await request.clone().json()).p_offset);
      const answer = await backend.handler(request);
      const bytes = new Uint8Array(await answer.arrayBuffer());
      // The cut body keeps the status and headers of the real answer, so only the missing bytes
      // can give it away. Once `cuts` is used up, answers arrive whole.
      return new Response(bytes.slice(0, bytes.length * (cuts.shift() ?? 1)), answer);
    });
    // Each text has 5 × 40 = 200 UTF-16 units, so 3000 of them make 600,000, which is more than
    // one page holds. The quotes are escaped in JSON and the other characters take three or four
    // bytes, so lengths in bytes, units and JSON all differ.
    const tasks = Array.from({ length: 3000 }, (_, id) => ({
      id,
      text: `${'写"字😀'.repeat(40)}`,
    }));
    const { data: first } = await laptop.rpc('patch_sync_data', {
      p_patch: { 'nefo-tasks': tasks },
    });

    const store = createStore();
    // A new downloader each time stands for a new window: what it knows of the earlier attempts
    // can only come from `store`.
    const loadInNewWindow = () =>
      createSyncDownloader({ store }).load('me', EVERYTHING, getCalls(phone));
    for (const _cut of [1, 2, 3]) {
      expect(await loadInNewWindow()).toMatchObject({ data: null, error: expect.anything() });
    }
    const whole = await loadInNewWindow();
    expect(whole.error).toBeNull();
    expect(whole.data).toMatchObject({
      updated_at: first.updated_at,
      data: { 'nefo-tasks': tasks },
    });
    // The first window gets page 0 whole and half of the next. The second gets nothing and the
    // third 99.9 percent, so both ask for offset 1 again, and so does the fourth, which gets it
    // whole. Offset 0 is never asked for twice.
    expect(asked.slice(0, 5)).toEqual([0, 1, 1, 1, 1]);

    // This window closed before it merged anything.
    const { length } = asked;
    expect(await loadInNewWindow()).toEqual(whole);
    expect(asked).toHaveLength(length);
    await laptop.rpc('patch_sync_data', { p_patch: { 'nefo-tasks': tasks.slice(1) } });
    const latest = await loadInNewWindow();
    expect(latest.data?.data).toEqual({ 'nefo-tasks': tasks.slice(1) });

    // Only the checkpoint that came with the data removes the record. An acknowledgement for some
    // other answer must leave a download that is still to be merged.
    const { acknowledge } = createSyncDownloader({ store });
    await acknowledge('me', 'another request');
    expect(store.records.size).toBe(1);
    await acknowledge('me', latest.data?._checkpoint);
    expect(store.records.size).toBe(0);
  });

  test('long texts that are here already are put back into what arrives', async () => {
    const [here, there] = [
      await backend.signIn('text@x.example'),
      await backend.signIn('text@x.example'),
    ];
    // The 86 characters of `content` take 258 bytes, just above the limit of 256, though their
    // count is far below it. A check of `length` alone would miss this text.
    const card = { id: 1, content: '画'.repeat(86), note: 'y'.repeat(300) };
    const send = (cards: unknown) =>
      there.rpc('patch_sync_data', { p_patch: { 'nefo-pasteboard': cards } });
    await send([card]);

    // Each answer replaces the one before, so the first pull, which had to bring `content`,
    // doesn't count in the checks at the end.
    let travelled = '';
    const { rpc } = getCalls(here);
    const { load } = createSyncDownloader({ store: createStore() });
    const pull = (request: SyncPullRequest, knownData = {}) =>
      load('me', request, {
        knownData,
        rpc: async (given) => {
          const answer = await rpc(given);
          travelled = JSON.stringify(answer.data);
          return answer;
        },
      });
    const { data: before } = await pull(EVERYTHING);
    const changed = [{ ...card, note: 'z'.repeat(300) }, { id: 2 }];
    await send(changed);
    // The hashes of the first pull tell the backend what is known here, and its data supplies the
    // `content` that is left out. The changed note is new to this device and has to travel.
    const request = { ...EVERYTHING, hashes: before?.hashes ?? {} };
    expect((await pull(request, before?.data)).data?.data).toEqual({ 'nefo-pasteboard': changed });
    expect(travelled).toContain('zzz');
    expect(travelled).not.toContain('画');
  });
});

const TEXT = '{"exists":true}';
/**
 * The 15 characters of `TEXT` come as 5 and 10. `transfer` and `checksum` belong to the whole
 * text, so they are the same on both pages.
 */
const PAGE = {
  chunk: TEXT.slice(0, 5),
  offset: 0,
  next: 5,
  transfer: 't',
  checksum: await sha256Hex(TEXT),
  complete: false,
};
const LAST = { ...PAGE, chunk: TEXT.slice(5), offset: 5, next: 15, complete: true };

/** What comes as the second page, what the device makes of it, and whether it keeps the first one. */
test.each<[string, object | null, message: string | undefined, isKept: boolean]>([
  ['the next page', LAST, undefined, true],
  ['nothing', null, 'invalid_sync_page', true],
  ['an empty page', { ...LAST, chunk: '' }, 'invalid_sync_page', true],
  ['a page out of order', { ...LAST, offset: 15, next: 20 }, 'invalid_sync_page', true],
  ['a page that leads nowhere', { ...LAST, next: 5 }, 'invalid_sync_page', true],
  ['a page of another download', { ...LAST, transfer: 'u' }, 'invalid_sync_page', true],
  ['a page of another text', { ...LAST, checksum: 'c' }, 'invalid_sync_page', true],
  ['a whole answer', { result: {}, complete: true }, 'invalid_sync_page', true],
  ['a damaged page', { ...LAST, chunk: ':false}' }, 'invalid_sync_checksum', false],
  ['a refusal', { code: 'X', message: 'sync_transfer_expired' }, 'sync_transfer_expired', false],
  ['a refusal of now', { code: 'X', message: 'busy' }, 'busy', true],
])('after the first page comes %s', async (_case, second, message, isKept) => {
  const store = createStore();
  const { load } = createSyncDownloader({ store });
  const pages = [PAGE, second];
  const answer = await load('me', EVERYTHING, {
    rpc: async () => ({ data: pages.shift(), error: null }),
  });
  expect((answer.error as Error | null)?.message).toBe(message);
  expect(answer.data?.exists).toBe(message ? undefined : true);
  // A page that doesn't fit is dropped and the first one stays for the next attempt. The damaged
  // page fits by its offsets, so only the checksum of the joined text reveals it. As that can't
  // tell which page is wrong, both go. A complete download also stays, since nothing has
  // acknowledged it.
  expect(store.records.has('compact-v2:me')).toBe(isKept);
});

test('a download ends at the next page when the user signs out, and another account never sees it', async () => {
  const store = createStore();
  const { load } = createSyncDownloader({ store });
  const offsets: number[] = [];
  let isCurrent = true;
  const pull = (userId: string) =>
    load(userId, EVERYTHING, {
      isCurrent: async () => isCurrent,
      rpc: async ({ p_offset }) => {
        offsets.push(p_offset);
        // The account changes while the second page is under way, so a check made only before the
        // request would miss it.
        if (offsets.length === 2) isCurrent = false;
        return { data: p_offset ? LAST : PAGE, error: null };
      },
    });
  expect(await pull('me')).toEqual({ data: null, error: new Error('account_changed') });
  isCurrent = true;
  expect((await pull('you')).data?.exists).toBe(true);
  expect((await pull('me')).data?.exists).toBe(true);
  // The first pull asks for 0 and 5 and drops the second page. The other account begins at 0, and
  // the first one then goes on at 5 with the page it had kept.
  expect(offsets).toEqual([0, 5, 0, 5, 5]);
});

test('a download that an older version began goes on, and a damaged one begins again', async () => {
  const store = createStore();
  const { load, clear } = createSyncDownloader({ store });
  const answers = [PAGE, null];
  const pull = (data: (offset: number) => unknown) =>
    load('me', EVERYTHING, {
      rpc: async ({ p_offset }) => ({ data: data(p_offset), error: null }),
    });
  await pull(() => answers.shift());
  const key = 'compact-v2:me';
  // `set` returns the map, so the record is first copied to the older key and then deleted from
  // the present one.
  store.records.set('compact-v1:me', store.records.get(key)).delete(key);
  // At offset 0 this answers 0, which is no page, so the pull succeeds only if it goes on from the
  // older record.
  expect((await pull((offset) => offset && LAST)).data?.exists).toBe(true);
  expect([...store.records.keys()]).toEqual([key]);

  store.records.set(key, { fingerprint: 'cut' });
  expect((await pull((offset) => (offset ? LAST : PAGE))).data?.exists).toBe(true);
  await clear('me');
  expect(store.records.size).toBe(0);
});

/**
 * Exactly as long as the limit, so the shortest text that may be left out of a download.
 */
const LONG = 'x'.repeat(256);
const HASH = (await sha256Hex(LONG)) ?? '';

test.each<[string, SyncStringRef | readonly unknown[], isTaken: boolean]>([
  ['a field of a task', ['nefo-tasks', 0, 'note', HASH], true],
  ['a thought', ['nefo-tasks', 0, 'thoughts', HASH, 0, 'content'], true],
  ['a field that is there', ['nefo-tasks', 0, 'text', HASH], false],
  ['a field that holds no long texts', ['nefo-tasks', 0, 'id', HASH], false],
  ['a task that is missing', ['nefo-tasks', 1, 'note', HASH], false],
  ['no place', ['nefo-tasks', '__proto__', 'note', HASH], false],
  ['another list', ['nefo-layout', 0, 'note', HASH], false],
  ['a text that nobody has', ['nefo-tasks', 0, 'note', 'constructor'], false],
  ['no reference', ['nefo-tasks'], false],
])('a long text is put into %s, or all is refused', async (_case, ref, isTaken) => {
  // `text` is filled already, and a reference must not overwrite it. `note` and the thought's
  // `content` are missing, so they can be filled.
  const item = { id: 1, text: 'Milk', thoughts: [{ id: 2 }] };
  const data = { 'nefo-tasks': [item], 'nefo-layout': [{}] };
  const { load } = createSyncDownloader({ store: createStore() });
  const answer = await load(
    'me',
    { ...EVERYTHING, hashes: {} },
    {
      knownData: { 'nefo-tasks': [{ id: 1, note: LONG, text: 'x'.repeat(255) }] },
      rpc: async ({ p_request }) => {
        // The known `text` of 255 characters is one byte short, so only the note is offered.
        expect(p_request.known_strings).toEqual([HASH]);
        const result = { exists: true, data, string_refs: [ref] };
        return { data: { result, complete: true }, error: null };
      },
    },
  );
  if (isTaken) expect(JSON.stringify(answer.data)).toContain(LONG);
  else
    expect(answer.error).toMatchObject({
      code: 'SYNC_REJECTED',
      message: 'invalid_sync_reference',
    });
});
