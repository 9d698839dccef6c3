/*
 * Plays the start of a device against a running backend that all tests here share. In the table,
 * one device fills an account, a second one starts with prepared texts and answers the question if
 * there is one, and after a forced sync a third one pulls to show what the cloud really holds. The
 * second then has to get a later change across by a mere restart. Two further tests cover a
 * download that fails and a device that was cleared.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startBackend } from '../../../../dev/backend/startBackend';
import { openSyncDevice } from '../../../../tests/syncDevice';
import type { SyncDecision, SyncDecisionReason } from '../known/syncTypes';
import type { Startup } from './coordinateStartup';
import { evaluateStartup } from './evaluateStartup';

let backend: Awaited<ReturnType<typeof startBackend>>;
beforeAll(async () => {
  backend = await startBackend();
});
afterAll(() => backend.close());

/** Pages have stored this before the user does anything. */
const DEFAULTS: Record<string, string> = {
  'nefo-cycle': '{"startDate":null,"cycleLength":28,"periodLength":5,"showInCalendar":true}',
  'nefo-layout': '[{"id":"timer","component":"FocusPill","order":0,"visible":true}]',
  'nefo-pasteboard-tabs': '{"tabs":[],"updatedAt":0}',
  'nefo-xp-multiplier': '0.6',
};

const FOREIGN = { 'nefo-sync-owner': 'somebody', 'nefo-language': 'en' };

const task = (id: number) => ({ id, text: `Task ${id}`, updatedAt: new Date().toISOString() });

type Device = Awaited<ReturnType<typeof openSyncDevice>>;
/**
 * A missing list counts as empty. The plain sort compares ids as text, so 10 would come before 9:
 * the expected lists hold in this order only with single digits.
 */
const readIds = (device: Device) =>
  (device.read('nefo-tasks') ?? []).map(({ id }: { id: number }) => id).sort();

/**
 * Moves the device's time on until the promise settles. The last await then hands a rejection on
 * to the test.
 */
async function passTimeUntil({ passTime }: Device, end: Promise<unknown>) {
  let isOver = false;
  end.finally(() => {
    isOver = true;
  });
  while (!isOver) await passTime();
  await end;
}

/** Answers why the user has to decide, if they have to. */
async function start(device: Device, hasJustSignedIn = true) {
  const evaluate = (startup: Startup) => evaluateStartup(startup, () => true, hasJustSignedIn);
  await passTimeUntil(device, device.engine.coordinateStartup(evaluate));
  // Actions pile up when a device starts more than once, so the latest one counts, and a question
  // that was withdrawn gives null.
  const question = device.actions.findLast((action) => action.type === 'SET_PENDING_DECISION');
  return question?.pending ? question.reason : null;
}

/**
 * Each account gets a random address, so tests do not meet on the shared backend. With null it
 * exists but has never sent anything, while an empty list would still send the other two values.
 */
async function openAccount(ids: readonly number[] | null) {
  const email = `${crypto.randomUUID()}@x.example`;
  const device = await openSyncDevice(await backend.signIn(email));
  if (ids) {
    device.write('nefo-tasks', ids.map(task));
    device.write('nefo-xp-multiplier', 0.2);
    device.write('nefo-brain-dump-page-names', { work: 'Job' });
    await device.engine.push();
  }
  return email;
}

/** What one more device gets. */
async function openCopy(email: string) {
  const device = await openSyncDevice(await backend.signIn(email));
  await device.engine.pull();
  return device;
}

type Case = {
  /** The ids of the tasks that the account has, and of those on this device. */
  cloud: number[] | null;
  here: number[];
  stored?: Record<string, string>;
  /** Its account was there before another one took the device over. */
  isOldTab?: true;
  /**
   * Left out where the start has to go through without a question.
   */
  asks?: SyncDecisionReason;
  choice?: SyncDecision;
  /** What all devices have in the end. */
  all: number[];
};

// With task 1 in the cloud and task 2 here, 'merge' has to end as [1, 2] on both devices and
// 'overwrite_local' as [1]. The deletion mark for task 1 is dated 2099, later than any change made
// here, so it would win if it were ever merged.
test.each<[string, Case]>([
  ['a new device takes what the account has', { cloud: [1], here: [], all: [1] }],
  ['a new account takes what the device has', { cloud: null, here: [2], all: [2] }],
  [
    'data from before the account joins it when the user says so',
    { cloud: [1], here: [2], asks: 'new_local', choice: 'merge', all: [1, 2] },
  ],
  [
    'data from before the account goes when the user says so',
    { cloud: [1], here: [2], asks: 'new_local', choice: 'overwrite_local', all: [1] },
  ],
  [
    'what another account left here never reaches this one',
    {
      cloud: [1],
      here: [2],
      stored: { ...FOREIGN, 'nefo-trash-bin': '["Of somebody"]' },
      asks: 'foreign',
      choice: 'overwrite_local',
      all: [1],
    },
  ],
  [
    'deletion marks of another account delete nothing of this one',
    {
      cloud: [1],
      here: [],
      all: [1],
      stored: {
        ...FOREIGN,
        'nefo-deleted-ids': '{"nefo-tasks":{"1":"2099-01-01T00:00:00Z"}}',
      },
    },
  ],
  [
    'a tab that was open before asks for the device, although nothing is here yet',
    {
      cloud: [1],
      here: [],
      stored: FOREIGN,
      isOldTab: true,
      asks: 'foreign',
      choice: 'overwrite_local',
      all: [1],
    },
  ],
  [
    'a cleared device asks nothing',
    { cloud: [1], here: [2], stored: { 'nefo-sync-local-cleared-at': '1' }, all: [1, 2] },
  ],
  [
    'an imported backup joins the account',
    { cloud: [1], here: [2], stored: { 'nefo-sync-paused': 'true' }, all: [1, 2] },
  ],
  [
    'an imported backup takes the place of the account’s data',
    {
      cloud: [1],
      here: [2],
      stored: { 'nefo-sync-paused': 'true', 'nefo-import-overwrite-cloud': 'true' },
      all: [2],
    },
  ],
])('%s', async (_rule, { cloud, here, stored, isOldTab, asks, choice, all }) => {
  const email = await openAccount(cloud);
  const texts = new Map(Object.entries({ ...DEFAULTS, ...stored }));
  if (here.length) {
    texts.set('nefo-tasks', JSON.stringify(here.map(task)));
    // The list already has a date of its own, so stampOldValues leaves it alone.
    texts.set('nefo-sync-meta', `{"nefo-tasks":${Date.now() + 1}}`);
  }
  // True only for the two imports. The client looks at this variable at each request, so the same
  // client gets through once it is false.
  let isRefused = texts.has('nefo-sync-paused');
  const client = await backend.signIn(email, async (request) =>
    isRefused && request.url.endsWith('patch_sync_data')
      ? new Response('{}', { status: 500 })
      : backend.handler(request),
  );
  const device = await openSyncDevice(client, texts);
  // What could not be sent of an import is sent at the next start.
  if (isRefused) await start(device);
  isRefused = false;
  // An old tab passes false for hasJustSignedIn, which makes evaluateStartup ask even where no
  // words of the user are found.
  expect(await start(device, !isOldTab)).toBe(asks ?? null);
  if (choice) {
    // While the question is open, the device's own tasks have to be untouched.
    expect(readIds(device)).toEqual(here);
    // Another window writes once more before it hears of this.
    device.engine.context.host.clearRest = async () =>
      void texts.set('nefo-trash-bin', '["Of somebody"]');
    expect(await device.engine.resolveSyncDecision(choice)).toMatchObject({ success: true });
  }
  await device.engine.syncNow({ force: true });
  // A fresh device has nothing but what it pulls, so a change that stayed on the first one would
  // show here.
  const copy = await openCopy(email);
  expect([readIds(device), readIds(copy)]).toEqual([all, all]);
  // Finds the former owner's name as well as the trash entry, also the one written late by
  // clearRest.
  expect(JSON.stringify([...texts])).not.toContain('somebody');
  // The language outlives the change of accounts: rows with FOREIGN still expect 'en', the others
  // nothing.
  expect(texts.get('nefo-language')).toBe(stored?.['nefo-language']);
  // Task 1 comes only from the account, so it tells whether the account's data was kept. If so,
  // its multiplier of 0.2 has to win over the 0.6 in DEFAULTS.
  const isAccountKept = all.includes(1);
  // Nobody chose what this page had stored by itself.
  if (isAccountKept) expect(device.read('nefo-xp-multiplier')).toBe(0.2);
  // The overwriting import has no page names, so they have to be gone from the cloud too.
  expect(copy.read('nefo-brain-dump-page-names')).toEqual(isAccountKept ? { work: 'Job' } : null);

  // From now on this device's changes belong to the account, also those that a closed page did not send.
  device.write('nefo-tasks', [...device.read('nefo-tasks'), task(9)]);
  // No push follows the write. A new device on the same texts stands for the reopened page, and
  // its start alone has to send task 9.
  expect(await start(await openSyncDevice(client, texts))).toBeNull();
  expect(readIds(await openCopy(email))).toEqual([...all, 9]);
});

test('nothing goes from the device before all that takes its place is there', async () => {
  const email = await openAccount([1]);
  let isDown = false;
  const client = await backend.signIn(email, (request) =>
    isDown ? Promise.reject(new TypeError('Failed to fetch')) : backend.handler(request),
  );
  const device = await openSyncDevice(client);
  device.write('nefo-tasks', [task(2)]);
  isDown = true;
  const { resolveSyncDecision } = device.engine;
  // The expectation is attached before time moves on, so the rejection is already handled when it
  // comes, and passTimeUntil waits for a promise that fulfils.
  const failing = expect(resolveSyncDecision('overwrite_local')).rejects.toThrow('fetch');
  await passTimeUntil(device, failing);
  expect(device.toasts).toEqual([expect.objectContaining({ kind: 'error', direction: 'pull' })]);
  expect(readIds(device)).toEqual([2]);
});

test('a cleared device holds nothing of the user’s until it asks the cloud again', async () => {
  const email = await openAccount([1]);
  const device = await openSyncDevice(await backend.signIn(email));
  await start(device);
  device.write('nefo-tasks', [task(1), task(2)]);
  const thoughts = Array.from({ length: 8 }, () => ({ neg: 'Never', pos: 'Sometimes' }));
  device.write('nefo-reframer-thoughts-v7', thoughts);
  await device.engine.clearLocalSyncData();
  // A map lists its keys in the order they were added, so the mark set by the clearing comes after
  // the thoughts.
  expect([...device.texts.keys()]).toEqual([
    'nefo-reframer-thoughts-v7',
    'nefo-sync-local-cleared-at',
  ]);
  // This push must not carry the emptiness to the cloud: the next start still brings task 1. Task
  // 2 was cleared before any explicit push and does not return.
  await device.engine.push();
  expect(await start(device)).toBeNull();
  expect(readIds(device)).toEqual([1]);
});
