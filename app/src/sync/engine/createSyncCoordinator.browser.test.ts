/*
 * Checks how windows of one user take turns and spare each other work, using the browser's own
 * locks. openWindows gives a test one device and a way to open several coordinators on it. A
 * coordinator runs an act in its turn, or answers COALESCED without running it when another window
 * has lately remembered the same snapshot. The tests change the device between these calls to find
 * where that reuse ends.
 */
import { expect, test, vi } from 'vitest';
import { createUuid } from '../../utils/createUuid';
import { createSyncCoordinator } from './createSyncCoordinator';
import { runWithAbort } from './runWithAbort';

type Options = Partial<Parameters<typeof createSyncCoordinator>[0]>;

/** The windows of one user, whose stored data is the snapshot. */
function openWindows() {
  // The new user id keeps tests apart. The coordinators read the other values through functions,
  // so a change to the device also reaches windows that are already open, and the clock moves only
  // when a test moves it.
  const device = { userId: createUuid(), snapshot: 'milk', now: 1e12, mayReuse: true };
  const open = (options?: Options) =>
    createSyncCoordinator({
      userId: device.userId,
      readSnapshot: () => device.snapshot,
      isActive: () => true,
      mayReuse: () => device.mayReuse,
      now: () => device.now,
      ...options,
    });
  return { device, open };
}

const SYNCED = { success: true };
const COALESCED = { success: true, hasChanges: false, coalesced: true };
const STOPPED = { success: false, reason: 'account_changed' };
const sync = async () => SYNCED;
/**
 * Ends only by the abort of its signal, so a turn that waits for this cannot finish by itself.
 */
const untilAborted = (signal: AbortSignal) => runWithAbort(() => new Promise(() => {}), signal);

test('a window waits for its turn, which comes also when another one closes in the middle of its own', async () => {
  const { open } = openWindows();
  const frame = document.body.appendChild(document.createElement('iframe'));
  // The lock belongs to the frame's document, and the browser releases it when the frame is
  // removed. The act inside never ends, so nothing else would free the turn.
  const other = open({ locks: frame.contentWindow?.navigator.locks });
  const begun = vi.fn(() => new Promise(() => {}));
  void other.run({}, begun);
  await vi.waitFor(() => expect(begun).toHaveBeenCalled());

  const act = vi.fn(sync);
  const turn = open().run({}, act);
  // A window that stops waiting leaves the queue.
  const leaving = open();
  const left = leaving.run({}, act);
  // Gives both windows time to queue, so that stop meets one that is really waiting.
  await new Promise((resolve) => setTimeout(resolve, 100));
  leaving.stop();
  expect(await left).toEqual(STOPPED);
  expect(act).not.toHaveBeenCalled();
  frame.remove();
  expect(await turn).toEqual(SYNCED);
  expect(act).toHaveBeenCalledOnce();
});

type Device = ReturnType<typeof openWindows>['device'];

// The copy is remembered at 1e12. At 1e12 + 120,000 it is too old to be reused, and at 1e12 - 1 it
// would come from the future, so both cases sync again.
test.each<[string, (device: Device) => void, options: object, answer: object]>([
  ['the same data', () => {}, {}, COALESCED],
  ['the same data, two minutes ago', (device) => (device.now += 120_000), {}, SYNCED],
  ['the same data, by a clock that was ahead', (device) => (device.now -= 1), {}, SYNCED],
  ['other data', (device) => (device.snapshot = 'tea'), {}, SYNCED],
  ['data that is about to be replaced', (device) => (device.mayReuse = false), {}, SYNCED],
  ['the same data before somebody asked for a sync', () => {}, { force: true }, SYNCED],
  ['the same data before a decision', () => {}, { reuse: false }, SYNCED],
])('after another window synced %s', async (_case, change, options, answer) => {
  const { device, open } = openWindows();
  await open().remember('an older snapshot');
  await open().remember('milk');
  change(device);
  const onAcknowledged = vi.fn();
  expect(await open({ onAcknowledged }).run(options, sync)).toEqual(answer);
  // Only a window that skips its own sync is told which snapshot the other one has brought to the
  // cloud.
  expect(onAcknowledged.mock.calls).toEqual(answer === COALESCED ? [['milk']] : []);
});

test('a requested sync is left out when another window has synced while it waited', async () => {
  const { open } = openWindows();
  const [here, there] = [open(), open()];
  let finish = () => {};
  const working = there.run({}, async () => {
    await new Promise<void>((resolve) => (finish = resolve));
    await there.remember('milk');
  });
  // A forced sync ignores what was remembered before it was asked for, but accepts what another
  // window remembers while it waits in the queue.
  const asked = here.run({ force: true }, sync);
  await new Promise((resolve) => setTimeout(resolve, 100));
  finish();
  await working;
  expect(await asked).toEqual(COALESCED);
});

test('a turn that takes too long fails, and one that was stopped ends quietly', async () => {
  const { open } = openWindows();
  const slow = open({ turnTimeoutMs: 50 });
  await expect(slow.run({}, () => untilAborted(slow.signal))).rejects.toThrow('Sync cancelled');

  const stopped = open();
  const turn = stopped.run({}, async () => {
    setTimeout(stopped.stop);
    return untilAborted(stopped.signal);
  });
  expect(await turn).toEqual(STOPPED);
  expect(await stopped.run({}, sync)).toEqual(STOPPED);
  // A stopped coordinator refuses each turn until it is activated. An aborted signal cannot be
  // reset, so activation has to provide a new one.
  stopped.activate();
  expect(stopped.signal.aborted).toBe(false);
  expect(await stopped.run({}, sync)).toEqual(SYNCED);
});

test('windows ask only once in a while whether the cloud has a copy', async () => {
  const { device, open } = openWindows();
  const fetch = vi.fn(async () => ({ remoteData: { 'nefo-tasks': [] } }));
  expect(await open().lookupExists(async () => ({ remoteData: null }))).toEqual({
    remoteData: null,
  });
  expect(await open().lookupExists(fetch)).toEqual({ remoteData: { 'nefo-tasks': [] } });
  // The empty objects say that a copy exists without giving its data. The earlier answer of null
  // was not kept, or the second lookup would not have called fetch.
  expect(await open().lookupExists(fetch)).toEqual({ remoteData: {}, remoteMeta: {} });
  expect(fetch).toHaveBeenCalledTimes(1);
  // A caller that needs the data itself gets it, also within a turn.
  await open().run({}, () => open().lookupExists(fetch, false, () => true, true));
  device.now += 120_000;
  await open().lookupExists(fetch);
  expect(fetch).toHaveBeenCalledTimes(3);
  expect(await open().lookupExists(fetch, true, () => false)).toEqual({ retry: true });
});

test('a browser without a digest syncs each time', async () => {
  const { open } = openWindows();
  const plain = open({ crypto: {} as Crypto });
  await plain.remember('milk');
  expect(plain.supported).toBe(false);
  expect(await plain.run({}, sync)).toEqual(SYNCED);
  // The window without a digest left no mark that others could reuse, so this one syncs as well.
  expect(await open().run({}, sync)).toEqual(SYNCED);
});
