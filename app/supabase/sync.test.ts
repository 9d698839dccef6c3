/*
 * Checks the procedures with which devices of one account exchange their data. A device sends a
 * patch, which is taken if the device has seen the stored version, and pulls either everything or,
 * if it sends hashes of what it has, the differences; long answers come in pages. One backend
 * serves all tests, and each test or case signs in under addresses of its own, so their accounts
 * don't mix. Some checks count the rows of a whole table, though, so rows left by other tests
 * matter there.
 */
import { createHash } from 'node:crypto';
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { startBackend } from '../../dev/backend/startBackend';

type Backend = Awaited<ReturnType<typeof startBackend>>;
type Device = Awaited<ReturnType<Backend['signIn']>>;

let backend: Backend;
beforeAll(async () => {
  backend = await startBackend();
});
afterAll(() => backend.close());

const task = (id: number, text = `Task ${id}`) => ({ id, text });
/**
 * Names no version, so the backend has to know by itself which one this device has seen.
 */
const patch = (device: Device, p_patch: unknown) => device.rpc('patch_sync_data', { p_patch });
/**
 * Without a transfer this begins a download, and with one it continues there at the offset. Hashes
 * are null unless the request brings its own, since the later spread wins; null asks for
 * everything.
 */
const pull = (
  device: Device,
  request: object = {},
  p_transfer: string | null = null,
  p_offset = 0,
) =>
  device.rpc('pull_sync_page', { p_request: { hashes: null, ...request }, p_transfer, p_offset });

const UNSEEN = { code: 'SYNC_REJECTED', message: 'sync_version_unseen' };

test('a device can replace only the version that it has seen', async () => {
  const phone = await backend.signIn('two@x.example');
  const laptop = await backend.signIn('two@x.example');
  expect((await pull(phone)).data).toEqual({ complete: true, result: { exists: false } });

  const { data: first } = await patch(phone, { 'nefo-tasks': [task(1)] });
  // The laptop hasn't pulled since the phone's patch, so it may not overwrite it. The pull on the
  // next line counts as seeing that version, and its second patch is then taken.
  expect(await patch(laptop, { 'nefo-tasks': [] })).toMatchObject({ status: 409, error: UNSEEN });
  expect((await pull(laptop)).data.result.data).toEqual({ 'nefo-tasks': [task(1)] });
  const { data: second } = await patch(laptop, { 'nefo-tasks': [task(1), task(2)] });
  expect(second.updated_at > first.updated_at).toBe(true);

  // The phone's patch is not the last one any more, so it has to merge first.
  expect((await patch(phone, { 'nefo-layout': [] })).error).toMatchObject(UNSEEN);
  // Asks whether there is anything newer than the given version. The answer also decides whether
  // the phone may write: with the first version it learns of new data and stays locked out, with
  // the second it is up to date and its next patch is taken.
  const ask = (p_last_pulled_at: string) => phone.rpc('check_sync', { p_last_pulled_at });
  expect((await ask(first.updated_at)).data).toEqual({ has_new_data: true });
  expect((await patch(phone, { 'nefo-layout': [] })).error).toMatchObject(UNSEEN);
  expect((await ask(second.updated_at)).data).toEqual({ has_new_data: false });
  expect((await patch(phone, { 'nefo-layout': [] })).error).toBeNull();
});

test('if a device says which version it has merged, that version counts', async () => {
  const here = await backend.signIn('word@x.example');
  const there = await backend.signIn('word@x.example');
  let count = 0;
  // Gives the new version or, after a refusal, the message, so that the checks can compare plain
  // strings.
  const send = async (device: Device, p_last_pulled_at: string) => {
    const p_patch = { 'nefo-tasks': [task(++count)] };
    const { data, error } = await device.rpc('patch_sync_data', { p_patch, p_last_pulled_at });
    return error?.message ?? data.updated_at;
  };
  // Older than any version, yet it is accepted as long as no other device has made a change. What
  // counts is the last change by another device, not the last change as such.
  const never = '1970-01-01T00:00:00.000Z';
  const first = await send(here, never);
  // Since then, only this device has changed anything.
  const second = await send(here, never);
  expect(second > first).toBe(true);

  // The other device gets the data, but doesn't merge it.
  await pull(there);
  // A version that is named overrides what the pull would have proved: an empty one means that
  // nothing was merged, and the first one is older than the other device's second patch.
  expect(await send(there, '')).toBe('sync_version_unseen');
  expect(await send(there, first)).toBe('sync_version_unseen');
  const third = await send(there, second);
  expect(third > second).toBe(true);
  // The last patch now comes from this device itself, but the version it names must still be no
  // older than the other's last change. The first is older than the second and refused, while the
  // second fits, as the last line shows. For the other device the second is too old, because the
  // third came from here.
  expect(await send(there, first)).toBe('sync_version_unseen');
  expect(await send(here, second)).toBe('sync_version_unseen');
  expect((await send(there, second)) > third).toBe(true);
});

test('a patch with only the changes of a list fits only the version from which they were made', async () => {
  const device = await backend.signIn('changes@x.example');
  const before = {
    'nefo-tasks': [task(1), task(2), task(3)],
    'nefo-deleted-ids': { 'nefo-tasks': { 8: 'monday', 9: 'monday' } },
  };
  const { updated_at: first } = (await patch(device, before)).data;
  // The patch holds records that are new or changed, and p_gone the ids of those to remove. Marks
  // of deleted records are named by list and id with a space between, as in "nefo-tasks 8". A list
  // that appears in p_gone, even with no ids, is changed record by record and not replaced.
  const changes = {
    p_patch: {
      'nefo-tasks': [task(3, 'New'), task(4)],
      'nefo-deleted-ids': { 'nefo-tasks': { 1: 'today' } },
      'nefo-archived-tasks': [task(1)],
    },
    p_gone: {
      'nefo-tasks': ['1'],
      'nefo-deleted-ids': ['nefo-tasks 8'],
      'nefo-archived-tasks': [],
    },
  };
  const send = (p_last_pulled_at: string, to = device) =>
    to.rpc('patch_sync_data', { ...changes, p_last_pulled_at });
  // This account has lost its other lists, so single changes don't fit.
  expect((await send(first, await backend.signIn('lost@x.example'))).error).toMatchObject(UNSEEN);
  const { data } = await send(first);
  // Task 1 is gone, 3 is replaced in its place, and 4 is new and comes first, which makes 4, 2, 3.
  // Of the marks, 8 is gone, 1 is added and 9 stays, though the patch didn't mention it. The
  // archive didn't exist before and starts with the record sent.
  expect((await pull(device)).data.result.data).toEqual({
    'nefo-tasks': [task(4), task(2), task(3, 'New')],
    'nefo-deleted-ids': { 'nefo-tasks': { 1: 'today', 9: 'monday' } },
    'nefo-archived-tasks': [task(1)],
  });
  // The device may not know of its own last patch, if the answer got lost.
  expect((await send(first)).error).toMatchObject(UNSEEN);
  expect((await send(data.updated_at)).error).toBeNull();
  // Single changes need a list to be applied to, so a text in its place is refused, even with the
  // right version.
  const damaged = { p_patch: { 'nefo-tasks': 'x' }, p_gone: { 'nefo-tasks': [] } };
  const { error } = await device.rpc('patch_sync_data', {
    ...damaged,
    p_last_pulled_at: data.updated_at,
  });
  expect(error).toMatchObject({ message: 'sync_patch_invalid' });
});

test('the parts of a long patch count together, and only for the device that sent them', async () => {
  const device = await backend.signIn('parts@x.example');
  const other = await backend.signIn('parts@x.example');
  const before = { 'nefo-tasks': [task(1)], 'nefo-archived-tasks': [task(8)], 'nefo-cycle': 1 };
  const { updated_at } = (await patch(device, before)).data;
  await pull(other);
  // Both parts hold some of the tasks. They are joined in the order of p_names, so the result is
  // 2, then 4 and 3. Null and the empty list are values too and must replace what was stored.
  const parts: Values = {
    a: { 'nefo-tasks': [task(2)], 'nefo-cycle': null, 'nefo-archived-tasks': [] },
    b: { 'nefo-tasks': [task(4), task(3)] },
  };
  // Applies the held parts together with a last patch. If some parts aren't there, it changes
  // nothing and answers with their names, so that the device can send them and ask again. With
  // p_gone empty, lists are replaced as a whole, which is why task 1 disappears.
  const send = (to: Device, p_last_pulled_at: string) =>
    to.rpc('patch_held_sync_data', {
      ...{ p_names: ['a', 'b'], p_last_pulled_at, p_patch: { 'nefo-layout': [9] }, p_gone: {} },
    });
  for (const [p_name, p_patch] of Object.entries(parts)) {
    expect((await send(device, updated_at)).data.missing).toContain(p_name);
    await device.rpc('hold_sync_part', { p_name, p_patch });
  }
  // The same account but another session: parts that the first device sent don't count here, so
  // both are missing.
  expect((await send(other, updated_at)).data.missing.sort()).toEqual(['a', 'b']);
  // A refusal leaves the parts where they are.
  expect((await send(device, '')).error).toMatchObject(UNSEEN);
  expect((await pull(other)).data.result.data).toEqual(before);
  // Succeeds without sending the parts again, which shows that the refusal above kept them.
  expect((await send(device, updated_at)).data.updated_at > updated_at).toBe(true);
  expect((await pull(other)).data.result.data).toEqual({
    'nefo-tasks': [task(2), task(4), task(3)],
    'nefo-archived-tasks': [],
    'nefo-cycle': null,
    'nefo-layout': [9],
  });
  // Once the patch is taken, its parts are deleted. This looks at the whole table, so no earlier
  // test may leave parts behind.
  expect((await backend.db.query('select from tavrin.held_parts')).rows).toEqual([]);
});

test('of patches that two devices send at once, one is taken and the other refused', async () => {
  const devices = await Promise.all([1, 2, 3].map(() => backend.signIn('race@x.example')));
  for (const round of ['The first copies', 'Changes to a copy that all have seen']) {
    // Each device sends a different record, and none awaits another's answer. In the first round
    // nothing is stored yet, in the second all have seen the same copy, so either way the version
    // alone can't decide who wins.
    const answers = await Promise.all(
      devices.map((device, id) => patch(device, { 'nefo-tasks': [task(id, round)] })),
    );
    expect(answers.filter(({ error }) => !error)).toHaveLength(1);
    // Lets the refused devices see the winner's copy. Otherwise they would be refused in the
    // second round for having missed it, and not because of the race.
    for (const device of devices) await pull(device);
  }
});

type Values = Record<string, unknown>;

/**
 * What both devices have before each case. Ids 1 and 2 occur in two lists, so that a request for
 * an id in one can be told from the other. Archived record 8 carries a time because a mark
 * explains its absence only if the record isn't newer: with 2026-09-18 against a mark of
 * 2026-09-17, the whole list has to be sent.
 */
const BEFORE = {
  'nefo-tasks': [task(1), task(2), task(3)],
  'nefo-cancelled-tasks': [task(5), task(6)],
  'nefo-archived-tasks': [{ ...task(8), updatedAt: '2026-09-18' }, task(9)],
  'nefo-pasteboard': [task(1), task(2)],
  'nefo-recent-archive-searches': ['milk', 'tea'],
  'nefo-cycle': { cycleLength: 28 },
  'nefo-deleted-ids': { 'nefo-tasks': { 7: 'monday' }, 'nefo-pasteboard': { 7: 'monday' } },
};

/** For each case: what another device changes, what this one asks for besides, and what it gets. */
const DELTAS: Record<string, [changes: Values, request: object, data: Values]> = {
  'nothing for nothing': [{}, {}, {}],
  'a record that changed': [
    { 'nefo-tasks': [task(1), task(2, 'New'), task(3)] },
    {},
    { 'nefo-tasks': [task(2, 'New')] },
  ],
  'a record that is new, and not one that went with a mark': [
    {
      'nefo-cancelled-tasks': [task(4), task(5)],
      'nefo-deleted-ids': { ...BEFORE['nefo-deleted-ids'], 'nefo-cancelled-tasks': { 6: 'today' } },
    },
    {},
    {
      'nefo-cancelled-tasks': [task(4)],
      'nefo-deleted-ids': { 'nefo-cancelled-tasks': { 6: 'today' } },
    },
  ],
  'the whole list where a record got lost': [
    { 'nefo-tasks': [task(1), task(2)] },
    {},
    { 'nefo-tasks': [task(1), task(2)] },
  ],
  'the whole list where a record went that is newer than its mark': [
    {
      'nefo-archived-tasks': [task(9)],
      'nefo-deleted-ids': { 'nefo-archived-tasks': { 8: '2026-09-17' } },
    },
    {},
    {
      'nefo-archived-tasks': [task(9)],
      'nefo-deleted-ids': { 'nefo-archived-tasks': { 8: '2026-09-17' } },
    },
  ],
  'values without records as a whole': [
    { 'nefo-recent-archive-searches': ['milk'], 'nefo-cycle': { cycleLength: 30 } },
    {},
    { 'nefo-recent-archive-searches': ['milk'], 'nefo-cycle': { cycleLength: 30 } },
  ],
  'a value that was removed': [{ 'nefo-cycle': null }, {}, { 'nefo-cycle': null }],
  'records that changed here, for the merge': [
    {},
    {
      known: { 'nefo-tasks': undefined, 'nefo-deleted-ids': undefined },
      item_ids: { 'nefo-tasks': ['1', '9'], 'deleted:nefo-tasks': ['7'] },
      local_ids: ['2'],
    },
    {
      'nefo-tasks': [task(1)],
      'nefo-pasteboard': [task(2)],
      'nefo-deleted-ids': { 'nefo-tasks': { 7: 'monday' } },
    },
  ],
  'a value that changed here without naming records': [
    {},
    { known: { 'nefo-tasks': undefined, 'nefo-cycle': undefined } },
    { 'nefo-tasks': BEFORE['nefo-tasks'], 'nefo-cycle': BEFORE['nefo-cycle'] },
  ],
  'all where a device knows later versions than a restored database': [
    {},
    { known: { 'nefo-tasks': '9999-12-31T00:00:00.000000Z' } },
    { 'nefo-tasks': BEFORE['nefo-tasks'] },
  ],
  'the whole board on demand': [
    {},
    { force_board: true },
    { 'nefo-pasteboard': BEFORE['nefo-pasteboard'] },
  ],
};

test.each(Object.entries(DELTAS))(
  'a later download brings %s',
  async (name, [changes, request, data]) => {
    // Turns the name of the case into an address, so that each case has an account of its own.
    const user = `${name.replaceAll(/\W/g, '-')}@x.example`;
    const here = await backend.signIn(user);
    const there = await backend.signIn(user);
    await patch(there, BEFORE);
    const { hashes, full } = (await pull(here)).data.result;
    expect(full).toBe(true);
    // All values are sent again, but those that are the same don't count as changes.
    const now: Values = { ...BEFORE, ...changes };
    await patch(there, now);

    // A known version that is undefined replaces the hash and then drops out of the JSON. To the
    // backend the device thus seems not to have that value, as after a change of its own. The
    // other fields go into the request as they are.
    const { known, ...asked } = request as { known?: object };
    const { data: answer } = await pull(here, { hashes: { ...hashes, ...known }, ...asked });
    expect(answer.result).toMatchObject({ exists: true, full: false });
    expect(answer.result.data).toEqual(data);
    // A value is partial if the answer holds less than what is stored: one changed task out of
    // three is, while a list sent as a whole, or a null for a removed value, is not.
    const isPart = (key: string) => JSON.stringify(data[key]) !== JSON.stringify(now[key]);
    expect(answer.result.partial.sort()).toEqual(Object.keys(data).filter(isPart).sort());
  },
);

test('whatever a device stores comes back as it was', async () => {
  const device = await backend.signIn('odd@x.example');
  // JSON text and not an object literal, because there `__proto__` would set the prototype, while
  // JSON.parse makes it an ordinary key. The ids 1 and "1" are the same once written as texts, 0
  // is falsy, and one layout record has no id at all.
  const text = `{
    "nefo-tasks": [{ "id": 1 }, { "id": "1" }],
    "nefo-pasteboard": [{ "id": "__proto__", "__proto__": { "a": 1 } }, { "id": 0, "text": "\\u2028😀" }],
    "nefo-layout": [{ "id": 1 }, { "x": 0.1 }],
    "nefo-archived-tasks": [],
    "nefo-neuro-menu-v5": [[1], null, "a"],
    "nefo-deleted-ids": { "nefo-tasks": { "__proto__": "today", "a b": 1e21 } },
    "nefo-show-reframer": false,
    "nefo-active-scheme-name": ""
  }`;
  // The same records in another order, so a backend that compares them one by one must still
  // notice the move.
  const lists = ['[{ "id": 2 }, { "id": 3 }]', '[{ "id": 3 }, { "id": 2 }]'];
  for (const values of [text, ...lists.map((list) => `{ "nefo-tasks": ${list} }`), text]) {
    await patch(device, JSON.parse(values));
    const { data } = (await pull(device)).data.result;
    // Keys that this patch didn't send may remain from an earlier round, so the sent values are
    // laid over the answer: the two are equal only if each sent value came back unchanged.
    expect(sortKeys({ ...data })).toBe(sortKeys({ ...data, ...JSON.parse(values) }));
  }
});

/** Writes objects as texts to compare them, since the assertion leaves out what `__proto__` holds. */
function sortKeys(value: object): string {
  // Only the outermost keys are sorted: { b: 1, a: 2 } becomes [["a",2],["b",1]]. Inside the
  // values, the order of keys still counts.
  return JSON.stringify(Object.entries(value).sort());
}

test('of long texts that a device has already, only the hashes are sent', async () => {
  const here = await backend.signIn('text@x.example');
  const there = await backend.signIn('text@x.example');
  // 86 characters, but 258 bytes in UTF-8, and enough to count as a long text.
  const picture = '画'.repeat(86);
  const cards = [task(1), { id: 2, content: picture, note: 'y'.repeat(300), pinned: false }];
  await patch(there, { 'nefo-pasteboard': cards });
  const { hashes } = (await pull(here)).data.result;
  await patch(there, { 'nefo-pasteboard': [task(1), { ...cards[1], pinned: true }] });

  const known = createHash('sha256').update(picture).digest('hex');
  const { result } = (await pull(here, { hashes, known_strings: [known] })).data;
  // Expects the changed card without its content. The note is long as well, but its hash isn't
  // among the known ones, so it is sent in full.
  const { content, ...rest } = { content: '', ...cards[1], pinned: true };
  expect(result.data).toEqual({ 'nefo-pasteboard': [rest] });
  // A reference names the value, the position, the field and the hash. The position is that in the
  // list sent, so it is 0, although the card is the second one stored.
  expect(result.string_refs).toEqual([['nefo-pasteboard', 0, 'content', known]]);
});

test('a long download continues where it was interrupted, even if other devices make changes', async () => {
  const here = await backend.signIn('long@x.example');
  const there = await backend.signIn('long@x.example');
  // Characters of several bytes, a surrogate pair and a quote that JSON escapes, so that a page
  // cut in the wrong place or counted in other units would damage the text.
  const records = Array.from({ length: 3000 }, (_, id) => task(id, `${'写"字😀'.repeat(40)}${id}`));
  await patch(there, { 'nefo-tasks': records });

  let page = (await pull(here)).data;
  const { transfer, checksum } = page;
  const chunks = [page.chunk];
  const own = (await pull(there)).data;
  // Empties the stored list while both downloads are under way. The remaining pages must therefore
  // come from the state at their beginning, and a device's own patch must not end its download.
  await patch(there, { 'nefo-tasks': [] });
  expect((await pull(there, {}, own.transfer, own.next)).error).toBeNull();
  while (!page.complete) {
    const next = page.next;
    page = (await pull(here, {}, transfer, next)).data;
    expect(page).toMatchObject({ transfer, checksum, offset: next });
    chunks.push(page.chunk);
  }
  // A page is only a piece of JSON text, so it can't be parsed before all are joined. The checksum
  // is the SHA-256 of the whole text and is the same on each page.
  const text = chunks.join('');
  expect(chunks.length).toBeGreaterThan(2);
  expect(createHash('sha256').update(text).digest('hex')).toBe(checksum);
  expect(JSON.parse(text).data['nefo-tasks']).toEqual(records);
  // Another device has made a change meanwhile, which this one has not merged.
  expect((await patch(here, { 'nefo-tasks': records })).error).toMatchObject(UNSEEN);

  const stranger = await backend.signIn('stranger@x.example');
  // A transfer belongs to the account that began it. To others it looks expired, and an offset
  // beyond the end is refused as well.
  expect((await pull(stranger, {}, transfer, 0)).error?.message).toBe('sync_transfer_expired');
  expect((await pull(here, {}, transfer, 9e9)).error?.message).toBe('sync_transfer_mismatch');
});

test('an account has at most five long downloads, and abandoned ones are deleted', async () => {
  const email = 'many@x.example';
  const devices: Device[] = [];
  for (let count = 0; count < 6; count++) devices.push(await backend.signIn(email));
  const [first, second, , , , sixth] = devices as [Device, Device, Device, Device, Device, Device];
  // Long enough that the first page doesn't complete the download, so each device that begins one
  // keeps a transfer open.
  await patch(first, { 'nefo-tasks': [task(1, 'x'.repeat(300_000))] });
  const begin = async (device: Device) => (await pull(device)).data;

  const { transfer, next } = await begin(first);
  for (const device of devices.slice(1, 5)) await begin(device);
  expect(await pull(sixth)).toMatchObject({ status: 503, error: { code: 'SYNC_BUSY' } });
  // The refusal of a sixth download must not cost a running one its place.
  expect((await pull(first, {}, transfer, next)).error).toBeNull();

  // Ends just this session, and its open download with it. That leaves four, so the sixth device
  // can begin.
  await second.auth.signOut({ scope: 'local' });
  expect(await begin(sixth)).toMatchObject({ complete: false });
  // Makes the transfers look old instead of waiting for an hour. It has no condition, so it covers
  // those left by earlier tests too, which the final check on the empty table needs.
  await backend.db.query("update tavrin.transfers set read_at = read_at - interval '61 minutes'");
  // The next download, by whichever account, deletes all of them.
  const other = await backend.signIn('other@x.example');
  // An empty list fits on the first page, so this download leaves no transfer of its own.
  await patch(other, { 'nefo-tasks': [] });
  await pull(other);
  expect((await backend.db.query('select from tavrin.transfers')).rows).toEqual([]);
});

test('a device learns whose copy is stored, and which of its own values are the same', async () => {
  const device = await backend.signIn('info@x.example');
  const { data } = await device.auth.getUser();
  const p_values = { 'nefo-cycle': { b: 1, a: [2] }, 'nefo-layout': null, 'nefo-tasks': [] };
  const verify = () => device.rpc('verify_sync_values', { p_values });
  const ask = async () => (await device.rpc('get_sync_info')).data;

  expect(await ask()).toMatchObject({ exists: false, user_id: data.user?.id });
  expect((await verify()).data.exists).toBe(false);
  await patch(device, { 'nefo-cycle': { a: [2], b: 1 }, 'nefo-sync-meta': { 'nefo-cycle': 5 } });
  expect(await ask()).toMatchObject({
    exists: true,
    user_id: data.user?.id,
    meta: { 'nefo-cycle': 5 },
  });
  // The order of keys in an object doesn't matter, so the cycle matches. Null matches a value that
  // isn't stored, but an empty list doesn't.
  expect((await verify()).data).toEqual({
    exists: true,
    matches: { 'nefo-cycle': true, 'nefo-layout': true, 'nefo-tasks': false },
  });
});

test.each<[string, unknown, string]>([
  ['no object', [], 'sync_patch_invalid'],
  ['a key that is none of ours', { 'other-key': 1 }, 'sync_patch_invalid'],
  ['more than an account may hold', { 'nefo-tasks': 'x'.repeat(2 ** 24) }, 'sync_data_too_large'],
])('a patch with %s changes nothing', async (name, wrong, message) => {
  const device = await backend.signIn(`${name.replaceAll(' ', '-')}@x.example`);
  // The device has seen this version, its own, so the next patch can fail only because of its
  // content. The last line checks that this value survived.
  await patch(device, { 'nefo-layout': [1] });
  const { error } = await patch(device, wrong);
  expect(error).toMatchObject({ code: 'SYNC_REJECTED', message });
  expect((await pull(device)).data.result.data).toEqual({ 'nefo-layout': [1] });
});

describe('nobody gets at the data of others', () => {
  test.each([
    ['check_sync', { p_last_pulled_at: '' }],
    ['get_sync_info', {}],
    ['verify_sync_values', { p_values: {} }],
    ['pull_sync_page', { p_request: {}, p_transfer: null, p_offset: 0 }],
    ['patch_sync_data', { p_patch: {} }],
    ['hold_sync_part', { p_name: '', p_patch: {} }],
    ['patch_held_sync_data', { p_names: [], p_patch: {}, p_last_pulled_at: '', p_gone: {} }],
    ['get_image_usage', {}],
    ['manage_task_api_key', { p_action: 'rotate' }],
  ])('%s wants a session', async (name, given) => {
    // 42501 is PostgreSQL's code for insufficient privilege, so the refusal is about the missing
    // session and not about the empty arguments.
    expect(await backend.connect().rpc(name, given)).toMatchObject({
      status: 401,
      error: { code: '42501' },
    });
  });

  test('no table is open, and no procedure trusts names that a caller could set', async () => {
    // Each part returns the names of what breaks its rule, so an empty result passes and a failure
    // shows the culprits. The coalesce is needed because proconfig is null for a procedure without
    // settings, and a null condition would drop that row unnoticed.
    const { rows: open } = await backend.db.query(`
      select relname from pg_class join pg_namespace on pg_namespace.oid = relnamespace
      where nspname in ('public', 'tavrin') and relkind = 'r' and not relrowsecurity
      union all
      select proname from pg_proc join pg_namespace on pg_namespace.oid = pronamespace
      where nspname in ('public', 'tavrin') and not coalesce(proconfig @> array['search_path=""'], false)
      union all
      -- These trust whoever knows the digest of an account's key, so only the backend's own
      -- functions may call them.
      select role || ' may call ' || proname from pg_proc, unnest(array['anon', 'authenticated']) as role
      where proname in ('call_task_api', 'finish_task_api_write', 'pay_task_api_image')
        and has_function_privilege(role, pg_proc.oid, 'execute')
    `);
    expect(open).toEqual([]);
    for (const role of ['anon', 'authenticated']) {
      for (const table of [
        'documents',
        'document_values',
        'document_records',
        'transfers',
        'held_parts',
      ]) {
        // The role is set for this transaction only, so later queries have their usual rights
        // again.
        const read = backend.db.transaction(async (sql) => {
          await sql.exec(`set local role ${role}`);
          return sql.query(`select * from tavrin.${table}`);
        });
        // Row level security alone would give an empty result, so this error shows that the roles
        // have no right to read the table at all.
        await expect(read).rejects.toThrow('permission denied');
      }
    }
  });
});
