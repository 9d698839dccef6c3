/*
 * Pushes from devices that share an account and checks what reaches the cloud, mostly by pulling
 * it into another device. The backend runs for the whole file, and each test has its own email, so
 * their data stay apart. Where the way matters, the client gets a handler that records the
 * uploads, refuses some of them or changes the device while one is under way.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { startBackend } from '../../../../dev/backend/startBackend';
import { openSyncDevice } from '../../../../tests/syncDevice';
import { evaluateStartup } from '../engine/evaluateStartup';

let backend: Awaited<ReturnType<typeof startBackend>>;
beforeAll(async () => {
  backend = await startBackend();
});
afterAll(() => backend.close());

/**
 * The time is taken at each call, so building a task again can make a newer version of it. Tests
 * that want a record unchanged reuse the object.
 */
const task = (id: number, text = `Task ${id}`) => ({
  id,
  text,
  order: id,
  updatedAt: new Date().toISOString(),
});
/**
 * Without a comparer, sort goes by text and puts 10 before 2. That does no harm as long as both
 * sides are sorted this way or the ids have one digit.
 */
const ids = (list: { id: number }[]) => list.map(({ id }) => id).sort();

test('two devices that send in the same moment both keep all tasks', async () => {
  const email = 'both@x.example';
  const desk = await openSyncDevice(await backend.signIn(email));
  const phone = await openSyncDevice(await backend.signIn(email));
  desk.write('nefo-tasks', [task(1)]);
  await desk.engine.push();
  await phone.engine.pull();

  desk.write('nefo-tasks', [...desk.read('nefo-tasks'), task(2)]);
  phone.write('nefo-tasks', [...phone.read('nefo-tasks'), task(3)]);
  // Both start from a list with task 1 only, and neither knows of the other's addition. If a push
  // replaced the whole list, the later one would remove task 2 or 3.
  const results = await Promise.all([desk.engine.push(), phone.engine.push()]);
  expect(results).toEqual([{ success: true }, { success: true }]);
  await desk.engine.pull({ allowDirty: true });
  await phone.engine.pull({ allowDirty: true });
  for (const device of [desk, phone]) {
    expect(ids(device.read('nefo-tasks'))).toEqual([1, 2, 3]);
    expect(device.engine.context.localDirtyRef.current).toBe(false);
  }
});

test('what is changed while it is on its way is sent again', async () => {
  let onPatch = () => {};
  const client = await backend.signIn('again@x.example', async (request) => {
    const answer = await backend.handler(request);
    // Called when the backend has stored the patch but the device has no answer yet. An edit at
    // this moment must not count as sent when the answer arrives.
    if (request.url.endsWith('patch_sync_data')) onPatch();
    return answer;
  });
  const device = await openSyncDevice(client);
  device.write('nefo-tasks', [task(1)]);
  device.write('nefo-show-reframer', true);
  onPatch = () => device.write('nefo-tasks', [task(1), task(2)]);
  await device.engine.push();
  expect([...device.engine.context.dirtyKeysRef.current]).toEqual(['nefo-tasks']);

  // Otherwise the second push would be followed by yet another edit, and the list would stay
  // dirty.
  onPatch = () => {};
  await device.engine.push();
  const other = await openSyncDevice(await backend.signIn('again@x.example'));
  await other.engine.pull();
  expect(ids(other.read('nefo-tasks'))).toEqual([1, 2]);
  expect(other.read('nefo-show-reframer')).toBe(true);
});

test('an edit sends its record, whoever changed others of the list meanwhile', async () => {
  const email = 'edit@x.example';
  const sent: string[] = [];
  const client = await backend.signIn(email, async (request) => {
    if (request.url.endsWith('patch_sync_data')) sent.push(await request.clone().text());
    return backend.handler(request);
  });
  const desk = await openSyncDevice(client);
  const phone = await openSyncDevice(await backend.signIn(email));
  const tasks = Array.from({ length: 50 }, (_, index) => task(index + 1));
  desk.write('nefo-tasks', tasks);
  await desk.engine.push();
  await phone.engine.pull();

  // Makes the phone's edit of task 1 newer than the copy that the desk still has.
  vi.setSystemTime(Date.now() + 1000);
  phone.write('nefo-tasks', [task(1, 'Phone'), ...tasks.slice(1)]);
  await phone.engine.push();
  // The first 48 are the same objects as before, task 49 is edited, and task 50 is left out and
  // gets a mark of its deletion in the next step.
  desk.write('nefo-tasks', [...tasks.slice(0, 48), task(49, 'Desk')]);
  desk.write('nefo-deleted-ids', { 'nefo-tasks': { 50: new Date().toISOString() } });
  await desk.engine.syncNow({ force: true });
  desk.write('nefo-tasks', [...desk.read('nefo-tasks'), task(51)]);
  await desk.engine.push({ beacon: true });
  // The first upload, with all 50 tasks, is skipped. The beacon doesn't pass through the client's
  // handler, so its body is added by hand.
  const [, ...edits] = [...sent, JSON.stringify(desk.beacons[0]?.[0])].map((text) =>
    JSON.parse(text),
  );
  // Task 1 is not among them, although the desk held an old copy of it: sending that could undo
  // the phone's edit.
  expect(edits.map(({ p_patch }) => ids(p_patch['nefo-tasks'] ?? []))).toEqual([[49], [51]]);

  await phone.engine.pull();
  const texts = phone.read('nefo-tasks').map(({ text }: { text: string }) => text);
  // 50 tasks less the deleted one make 49. Task 51 is missing because the test device only
  // collects its beacons.
  expect([texts.length, texts[0], texts.at(-1)]).toEqual([49, 'Phone', 'Desk']);
});

test('a long first copy goes on where a slow line was cut', async () => {
  const email = 'slow@x.example';
  let requests = 0;
  let room = 2;
  const client = await backend.signIn(email, async (request) => {
    if (!request.url.endsWith('patch_sync_data')) return backend.handler(request);
    requests++;
    // With room at 2, two requests pass and the third is refused, as is each one after it until
    // the test sets a new number.
    if (room-- > 0) return backend.handler(request);
    return Response.json({ message: 'Too slow' }, { status: 400 });
  });
  const device = await openSyncDevice(client);
  // Two tasks come to about 180,000 characters and a third would exceed the 200,000 of a part, so
  // ten tasks make five parts.
  const notes = Array.from({ length: 10 }, (_, index) => task(index + 1, 'x'.repeat(90_000)));
  device.write('nefo-tasks', notes);
  const start = () => device.engine.coordinateStartup((startup) => evaluateStartup(startup));
  expect(await start()).toMatchObject({ success: false });
  room = 9;
  expect(await start()).toMatchObject({ success: true });
  // Five parts, of which one had to be sent again.
  expect(requests).toBe(6);
  const other = await openSyncDevice(await backend.signIn(email));
  await other.engine.pull();
  expect(ids(other.read('nefo-tasks'))).toEqual(ids(notes));
});

test('an import arrives on a slow line, and other devices get all of it or nothing', async () => {
  const email = 'import@x.example';
  const other = await openSyncDevice(await backend.signIn(email));
  const own = Array.from({ length: 10 }, (_, index) => task(index + 1, 'y'.repeat(90_000)));
  other.write('nefo-tasks', own);
  other.write('nefo-archived-tasks', [task(20)]);
  await other.engine.push();

  const lengths: number[] = [];
  let room = 3;
  const client = await backend.signIn(email, async (request) => {
    const { length } = await request.clone().text();
    // Short requests pass without being counted. Only those that carry a piece of the import use
    // up the room.
    if (length < 1000) return backend.handler(request);
    lengths.push(length);
    if (room-- > 0) return backend.handler(request);
    return Response.json({ message: 'Too slow' }, { status: 400 });
  });
  const texts = new Map([
    ['nefo-sync-paused', 'true'],
    ['nefo-import-overwrite-cloud', 'true'],
  ]);
  const device = await openSyncDevice(client, texts);
  // Ids 2 to 10 with other texts. Task 1 has to vanish from the cloud, since an import replaces
  // the list and is not merged with it.
  const restored = own.slice(1).map(({ id }) => task(id, 'x'.repeat(90_000)));
  device.write('nefo-tasks', restored);
  device.write('nefo-archived-tasks', []);
  const start = () => device.engine.coordinateStartup((startup) => evaluateStartup(startup));
  // Opens a new device each time, so the result comes from the cloud alone and shows what another
  // device would get at that moment.
  const readCloud = async () => {
    const copy = await openSyncDevice(await backend.signIn(email));
    await copy.engine.pull();
    return [copy.read('nefo-tasks'), copy.read('nefo-archived-tasks')];
  };
  expect(await start()).toMatchObject({ success: false });
  // Three pieces have arrived by now, yet none of them may show: the old tasks and the archive are
  // still complete.
  expect(await readCloud()).toEqual([own, [expect.objectContaining({ id: 20 })]]);
  room = 9;
  expect(await start()).toMatchObject({ success: true });
  // The emptied archive reaches a new device as no value at all, hence null.
  expect(await readCloud()).toEqual([restored, null]);
  // Five pieces, of which one had to be sent again.
  expect(lengths).toHaveLength(6);
  expect(Math.max(...lengths)).toBeLessThan(300_000);
});

test('half an emoji holds up neither its task nor the others', async () => {
  const client = await backend.signIn('emoji@x.example');
  const device = await openSyncDevice(client);
  // The first text ends in half of a surrogate pair, and the second contains a zero character,
  // which Postgres can't store in a text.
  device.write('nefo-tasks', [task(1, 'Party \ud83c'), task(2, 'a\0b')]);
  // Here the half is in a key of the object, so mending the values alone would not be enough.
  device.write('nefo-brain-dump-page-names', { '\ud83c': 'x' });
  expect(await device.engine.push()).toEqual({ success: true });
  const texts = device.read('nefo-tasks').map(({ text }: { text: string }) => text);
  // The device's own copy is mended as well. If it kept the old text, it would differ from the
  // cloud's.
  expect(texts).toEqual(['Party \ufffd', 'ab']);
  expect(device.engine.context.localDirtyRef.current).toBe(false);
});

test('what is left to send goes with whoever signs out, or with their next sign-in', async () => {
  const email = 'farewell@x.example';
  const client = await backend.signIn(email);
  const first = await openSyncDevice(client);
  first.write('nefo-tasks', [task(1)]);
  expect(await first.engine.sendUnsent()).toBe(true);
  first.write('nefo-tasks', [task(1), task(2)]);
  first.isOnline = false;
  expect(await first.engine.sendUnsent()).toBe(false);

  // After a reload, nothing but storage tells of the change.
  const second = await openSyncDevice(client, first.texts);
  // True means that nothing is left to send. Task 2 was refused offline and has to be found from
  // the stored texts.
  expect(await second.engine.sendUnsent()).toBe(true);
  const other = await openSyncDevice(await backend.signIn(email));
  await other.engine.pull();
  expect(ids(other.read('nefo-tasks'))).toEqual([1, 2]);
  other.isOnline = false;
  // Being offline is no failure where nothing waits to be sent.
  expect(await other.engine.sendUnsent()).toBe(true);
});

test('the time of a change never reaches the cloud without what was changed', async () => {
  const email = 'times@x.example';
  const client = await backend.signIn(email);
  const window = await openSyncDevice(client);
  window.write('nefo-active-scheme-name', 'Z');
  await window.engine.push();
  // Opened while 'Z' is the current name, so what this second window knows is out of date once the
  // first one writes 'A'.
  const hidden = await openSyncDevice(client, window.texts);
  vi.setSystemTime(Date.now() + 1000);
  window.write('nefo-active-scheme-name', 'A');
  hidden.write('nefo-tasks', [task(1)]);
  // `window` doesn't push again, so 'A' can reach the cloud only with this push. Were just its
  // time sent along with the task, the cloud would hold 'Z' under the time of 'A'.
  await hidden.engine.push();

  const other = await openSyncDevice(await backend.signIn(email));
  await other.engine.pull();
  expect(other.read('nefo-active-scheme-name')).toBe('A');
});
