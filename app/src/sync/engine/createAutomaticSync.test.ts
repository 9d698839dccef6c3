/*
 * Checks when the automatic sync sends and fetches, with engines that all talk to one backend.
 * openWindow builds a window whose requests are logged and can be cut off. A test then writes,
 * lets timers run with passTime or calls hide, show and the like, and readCloud looks at the
 * outcome through a device of its own. Since the backend is shared, each test takes its own email.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { startBackend } from '../../../../dev/backend/startBackend';
import { openSyncDevice } from '../../../../tests/syncDevice';

let backend: Awaited<ReturnType<typeof startBackend>>;
beforeAll(async () => {
  backend = await startBackend();
});
afterAll(() => backend.close());

const task = (id: number) => ({
  id,
  text: `Task ${id}`,
  order: id,
  updatedAt: new Date().toISOString(),
});

/** A window that has started. Those of one device share its texts. */
async function openWindow(email: string, texts?: Map<string, string>) {
  const network = { isLost: false, calls: [] as string[] };
  const client = await backend.signIn(email, async (request) => {
    if (network.isLost) throw new TypeError('Failed to fetch');
    const [, procedure] = request.url.split('/rpc/');
    if (procedure) network.calls.push(procedure);
    return backend.handler(request);
  });
  const device = await openSyncDevice(client, texts);
  const { engine } = device;
  const { localDirtyRef, host } = engine.context;
  // The first window of a device pushes and pulls once before its automatic sync starts, so that
  // tests begin with a settled account. A second window is given the texts of the first and skips
  // this, so it has not yet exchanged anything with the cloud itself.
  if (!texts) {
    await engine.pushLocalToCloudForUser(host.userId);
    await engine.pull();
  }
  engine.automatic.start();
  network.calls.length = 0;
  const rest = () => vi.waitFor(() => expect(localDirtyRef.current).toBe(false));
  return { ...device, network, automatic: engine.automatic, rest };
}

async function readCloud(email: string) {
  const device = await openSyncDevice(await backend.signIn(email));
  await device.engine.pull();
  return device.read('nefo-tasks').map(({ id }: { id: number }) => id);
}

test('changes are sent together after a while, tabs soon, and what failed once more', async () => {
  const { timers, network, ...window } = await openWindow('wait@x.example');
  window.write('nefo-tasks', [task(1)]);
  window.write('nefo-tasks', [task(1), task(2)]);
  expect([...timers.values()]).toEqual([30_000]);
  window.write('nefo-pasteboard-tabs', { tabs: ['A'], updatedAt: 1, _members: {} });
  // Each change replaces the timer of the one before, so there is one wait for all of them: 30
  // seconds after the tasks, then one second once a tab list is among them.
  expect([...timers.values()]).toEqual([1000]);

  network.isLost = true;
  // Each request is tried three times first.
  await vi.waitFor(async () => {
    // The pauses between tries are timers too, so time has to pass repeatedly until only the 30
    // seconds before the next schedule are left. The tabs are still unsent, but after a failure
    // they no longer shorten the wait.
    const waits = await window.passTime();
    expect(waits).toEqual([30_000]);
  });
  const getFailure = () => {
    const action = window.actions.findLast(({ type }) => type === 'SET_FAILED_SINCE');
    return [Object(action).value, window.texts.get('nefo-sync-failed-since')];
  };
  const [since, stored] = getFailure();
  expect(Date.parse(since)).toBeLessThanOrEqual(Date.now());
  expect(stored).toBe(since);
  network.isLost = false;
  await window.passTime();
  await window.rest();
  expect(await readCloud('wait@x.example')).toEqual([1, 2]);
  expect(getFailure()).toEqual([null, undefined]);
  // What is sent already needs no second look.
  network.calls.length = 0;
  await window.passTime();
  expect(network.calls).toEqual([]);
});

test('what another window changed is sent by this one only if the other could not', async () => {
  const first = await openWindow('two@x.example');
  const second = await openWindow('two@x.example', first.texts);
  // The second argument marks the key as changed by another window. It is then pending, and the
  // second window asks the cloud about it before sending it.
  const hear = () => second.engine.context.markSyncKeyDirty('nefo-tasks', true);
  first.write('nefo-tasks', [task(1)]);
  hear();
  await first.engine.push();
  await second.passTime();
  await second.rest();
  expect(second.network.calls).toEqual(['verify_sync_values']);

  first.write('nefo-tasks', [task(1), task(2)]);
  hear();
  // The cloud now lacks the second task. Its answer ends the pending state but leaves the key
  // dirty, so the second window goes on to pull and push.
  first.engine.stop();
  await second.passTime();
  await second.rest();
  expect(await readCloud('two@x.example')).toEqual([1, 2]);

  // It need not ask when it was the last one to send anything.
  second.network.calls.length = 0;
  first.write('nefo-tasks', [task(1)]);
  hear();
  await second.passTime();
  await second.rest();
  expect(second.network.calls).toEqual(['check_sync', 'patch_sync_data']);
});

test('who leaves takes the changes along, and who returns gets what is new, but not each time', async () => {
  const here = await openWindow('return@x.example');
  const there = await openWindow('return@x.example');
  here.write('nefo-tasks', [task(1)]);
  await here.automatic.hide();
  expect(await readCloud('return@x.example')).toEqual([1]);

  const come = async () => {
    await there.automatic.hide();
    await there.automatic.show();
    await there.automatic.act();
  };
  // Without a stored decision this return is not due and leaves returnedAt alone, so it does not
  // hold back the next one.
  await come();
  expect(there.read('nefo-tasks')).toBeNull();
  // Only after the data of both have come together.
  const { userId } = there.engine.context.host;
  there.texts.set(`nefo-sync-state:${userId}`, '{"decidedAt":1}');
  await come();
  expect(there.read('nefo-tasks')).toHaveLength(1);
  there.network.calls.length = 0;
  await come();
  expect(there.network.calls).toEqual([]);
});

test('between an import and the next start nothing moves by itself', async () => {
  const { texts, network, ...window } = await openWindow('import@x.example');
  texts.set('nefo-sync-paused', 'true');
  window.write('nefo-tasks', []);
  await window.automatic.hide();
  await window.automatic.show();
  await window.automatic.reconnect();
  await window.automatic.close();
  await window.engine.syncNow();
  expect([network.calls, window.beacons]).toEqual([[], []]);
  // The change is only held back: it stays marked as unsent.
  expect(window.engine.context.localDirtyRef.current).toBe(true);
});

test('a page that closes sends its changes with what the cloud needs to take them', async () => {
  const window = await openWindow('close@x.example');
  window.write('nefo-tasks', [task(1)]);
  await window.automatic.close();
  // A closing page does not pull first, so this one request must hold all that the cloud checks.
  // It is posted here by hand, much as the page's own sendBeacon does.
  const [request, token] = window.beacons[0] ?? [];
  const answer = await backend.handler(
    new Request('http://backend.example/rest/v1/rpc/patch_sync_data', {
      method: 'POST',
      headers: { authorization: `Bearer ${token}`, 'content-type': 'application/json' },
      body: JSON.stringify(request),
    }),
  );
  expect(answer.status).toBe(200);
  expect(await readCloud('close@x.example')).toEqual([1]);
});
