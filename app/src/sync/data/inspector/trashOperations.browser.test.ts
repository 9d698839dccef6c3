/*
 * Moves records to the trash, restores them and deletes them for good in the browser's own
 * localStorage, then compares whole lists, the trash and the tombstones. Most tests write the
 * starting state directly, act by an index into the stored list, and read the result back. Checks
 * against `now()` hold only while the clock stands still between the action and the comparison.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { fillStorage } from '../../../../../tests/page/fillStorage';
import { deleteImage } from '../../../services/cloudImages';
import { deleteStorageKey } from './deleteStorageKey';
import { moveEntriesToTrash } from './moveEntriesToTrash';
import { getInspectedRecord, parseInspectedValue } from './parseInspectedValue';
import { deleteTrashEntryPermanently, restoreTrashEntry } from './trashOperations';

// With `spy`, the module keeps its own code and its calls are recorded, so a test can replace a
// single answer.
vi.mock(import('../../../services/cloudImages'), { spy: true });

const ARCHIVE = 'nefo-archived-tasks';
const BOARD = 'nefo-pasteboard';
const TRASH = 'nefo-trash-bin';
const RECOVERY = 'nefo-board-recovery';

/**
 * A key that is not stored reads as null, which tells a deleted list from an empty one.
 */
const read = (key: string) => JSON.parse(localStorage.getItem(key) ?? 'null');
const store = (key: string, value: unknown) => localStorage.setItem(key, JSON.stringify(value));
/**
 * Entries come from the board unless a list is given, so tests with tasks have to pass their key.
 */
const trashed = (content: object, sourceKey = BOARD) => ({
  content,
  sourceKey,
  deletedAt: '2026-09-17T08:00:00.000Z',
});
const now = () => new Date().toISOString();

test('a record goes to the trash and comes back at the end, newer than its deletion', () => {
  // Another device, whose clock is ahead, has changed it last.
  const [changedAt, deletedAt, restoredAt] = [0, 1, 2].map((ms) => `2026-09-18T11:24:00.00${ms}Z`);
  store(ARCHIVE, [{ id: 1 }, { id: 2, text: 'Tea', updatedAt: changedAt }, { id: 3 }]);
  store(TRASH, [trashed({ id: 9 })]);
  moveEntriesToTrash(ARCHIVE, [1]);
  expect(read(ARCHIVE)).toEqual([{ id: 1 }, { id: 3 }]);
  // The tombstone is one millisecond later than the record's own `updatedAt`. A deletion dated
  // earlier than the change would look older than the record.
  expect(read('nefo-deleted-ids')).toEqual({ [ARCHIVE]: { 2: deletedAt } });
  // The latest deletion stands first in the trash, which is why index 0 is restored next.
  expect(read(TRASH)).toMatchObject([
    { content: { id: 2 }, sourceKey: ARCHIVE },
    trashed({ id: 9 }),
  ]);

  restoreTrashEntry(0);
  expect(read(ARCHIVE)).toEqual([
    { id: 1 },
    { id: 3 },
    { id: 2, text: 'Tea', updatedAt: restoredAt },
  ]);
  // With its last id gone, the list's own entry among the tombstones goes too.
  expect(read('nefo-deleted-ids')).toEqual({});
  expect(read(TRASH)).toEqual([trashed({ id: 9 })]);
});

// The task is recognised by an id of another type ('2' and 2), in another task list, or by a
// previous id. In each case, the creation time has to agree as well.
test.each([
  ['its list', ARCHIVE, { id: '2' }],
  ['another list', 'nefo-tasks', { id: 2 }],
  ['another list under a new id', 'nefo-cancelled-tasks', { id: 4, previousTaskIds: ['2'] }],
])('a task that came back into %s is not there twice after it is restored', (_where, key, ids) => {
  const createdAt = '2026-09-17T08:00:00.000Z';
  // Older versions gave the same id to several tasks.
  const other = { id: 2, text: 'Cups', createdAt: '2026-09-16T08:00:00.000Z' };
  // In the row where `key` is the archive, the next line replaces this list, so `other` is still
  // there only once.
  store(ARCHIVE, [other]);
  store(key, [{ ...ids, text: 'Green tea', createdAt }, other]);
  store(TRASH, [trashed({ id: 2, text: 'Tea', createdAt }, ARCHIVE)]);
  restoreTrashEntry(0);
  // The text that is already in the list wins over the one from the trash; only `updatedAt` is
  // new. `other` shares the id 2 but was created a day earlier, so it stays untouched.
  const present = { ...ids, text: 'Green tea', createdAt, updatedAt: now() };
  expect(read(key)).toEqual([present, other]);
  expect(read(ARCHIVE)).toEqual(key === ARCHIVE ? [present, other] : [other]);
  expect(read(TRASH)).toEqual([]);
});

test('a card goes to the trash and back as on the board, with a stamp for other devices', () => {
  store(BOARD, [{ id: 1, type: 'text', content: 'Tea' }]);
  moveEntriesToTrash(BOARD, [0]);
  expect(read(BOARD)).toEqual([]);
  restoreTrashEntry(0);
  expect(read(BOARD)).toMatchObject([{ id: 1, _boardSync: expect.anything() }]);
  expect(read(TRASH)).toEqual([]);
});

test.each([
  ['a newer one is in the trash', [], ['Coffee'], ['Tea']],
  ['a newer one is on the board', ['Coffee'], [], ['Coffee', 'Tea']],
  ['the same one is on the board', ['Tea'], [], ['Tea']],
])(
  'an older text of a card comes back, and no other is lost: %s',
  (_where, shown, newer, texts) => {
    // All cards have the id 1, so only their text tells them apart.
    const card = (content: string) => ({ id: 1, type: 'text', content });
    store(BOARD, shown.map(card));
    store(
      TRASH,
      [...newer, 'Tea'].map((content) => trashed(card(content))),
    );
    // The newer cards stand before 'Tea' in the trash, so their number is its index: 1 in the
    // first row, 0 in the others.
    restoreTrashEntry(newer.length);
    expect(read(BOARD)).toMatchObject(texts.map((content) => ({ content })));
    expect(read(TRASH)).toEqual(newer.map((content) => trashed(card(content))));
    // In the first row, this brings 'Coffee' back beside 'Tea'. In the others, the trash is empty
    // by now, and an index without an entry changes nothing.
    restoreTrashEntry(0);
    expect(read(BOARD)).toMatchObject([...texts, ...newer].map((content) => ({ content })));
  },
);

test.each(['nefo-tasks', BOARD])(
  'what no screen can read is shown in %s and can be deleted',
  (key) => {
    store(key, [null, 'junk', { id: 1, text: 'Tea' }]);
    const shown = parseInspectedValue(key, localStorage.getItem(key)).map(getInspectedRecord);
    // The order is left open, since cards are sorted by size while tasks keep their stored order.
    expect(shown).toEqual(expect.arrayContaining([null, 'junk']));
    // The later index goes first; deleting index 0 before it would move 'junk' to 0 and the task
    // to 1.
    moveEntriesToTrash(key, [1]);
    moveEntriesToTrash(key, [0]);
    expect(read(key)).toEqual([{ id: 1, text: 'Tea' }]);
    expect(read(TRASH)).toMatchObject([{ content: null }, { content: 'junk' }]);
  },
);

// Only the card gets a tombstone under the recovery key; the archived task with the id 1 gets
// none, even when all are deleted. The card's id is a number in the trash and a string in the
// recovery list, and still has to match.
test.each([
  ['one card', () => deleteTrashEntryPermanently(1), [trashed({ id: 1 }, ARCHIVE)]],
  ['all', () => deleteStorageKey(TRASH), []],
])('%s deleted for good comes back on no device', (_what, remove, left) => {
  store(TRASH, [trashed({ id: 1 }, ARCHIVE), trashed({ id: 2, type: 'text' })]);
  store(RECOVERY, [{ id: '2' }, { id: 3 }]);
  store('nefo-deleted-ids', { [RECOVERY]: { 4: 'earlier' }, [BOARD]: { 2: 'earlier' } });
  remove();
  // Nothing is awaited before this, so both ways of deleting must have changed the storage by the
  // time they return.
  expect(read(TRASH)).toEqual(left);
  expect(read(RECOVERY)).toEqual([{ id: 3 }]);
  expect(read('nefo-deleted-ids')).toEqual({
    [RECOVERY]: { 2: now(), 4: 'earlier' },
    [BOARD]: { 2: 'earlier' },
  });
});

test('an uploaded picture leaves the account with the last card that shows it', async () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue();
  vi.mocked(deleteImage).mockResolvedValue({ error: 'offline' });
  const image = (id: number, content: string) => ({ id, type: 'image', content });
  // This card still shows the first picture, so only 'me/gone.png' may be deleted.
  store(BOARD, [image(1, 'me/shown.png')]);
  store(TRASH, [trashed(image(2, 'me/shown.png')), trashed(image(3, 'me/gone.png'))]);
  await deleteStorageKey(TRASH);
  // The pictures are deleted in the background, after the trash is stored, so the calls are polled
  // for.
  await expect.poll(() => vi.mocked(deleteImage).mock.calls).toEqual([['me/gone.png']]);
  await expect
    .poll(() => warn.mock.calls)
    .toEqual([[expect.any(String), 'me/gone.png', 'offline']]);
});

test('on a full storage, the trash can be emptied and a list deleted', () => {
  store('nefo-tasks', [{ id: 1, text: 'Tea' }]);
  store(TRASH, [trashed({ id: 2, type: 'text', content: 'x'.repeat(200) })]);
  fillStorage();
  deleteStorageKey(TRASH);
  expect(read(TRASH)).toEqual([]);
  deleteStorageKey('nefo-tasks');
  expect(read('nefo-tasks')).toBeNull();
  // Though the storage was full, the tombstone must find its place in the room that the deletions
  // made.
  expect(read('nefo-deleted-ids')).toMatchObject({ 'nefo-tasks': { 1: now() } });
});

test.each([
  ['task', 'nefo-tasks', { text: 'Tea' }],
  ['card', BOARD, { type: 'text', content: 'Tea' }],
])(
  'a %s can be deleted and restored where there is hardly any room left, or none',
  (_kind, key, record) => {
    onTestFinished(() => void vi.restoreAllMocks());
    vi.spyOn(console, 'error').mockReturnValue();
    // The answer is no at first, so a question that came too early would also stop the deletion.
    const confirm = vi.spyOn(window, 'confirm').mockReturnValue(false);
    // Each record is over 9000 characters long, far more than the spare room below. A move can
    // only succeed if the list shrinks before the trash grows, and a restore only if the trash
    // shrinks first.
    store(
      key,
      [1, 2, 3].map((id) => ({ ...record, id, note: 'x'.repeat(9000) })),
    );
    const ids = () => read(key).map(({ id }: { id: number }) => id);

    // Holds 2000 characters while the rest is filled, and is then removed to leave just that much
    // room.
    localStorage.setItem('spare', 'x'.repeat(2000));
    fillStorage();
    localStorage.removeItem('spare');
    moveEntriesToTrash(key, [0]);
    expect([ids(), read(TRASH)]).toMatchObject([[2, 3], [{ content: { id: 1 } }]]);
    restoreTrashEntry(0);
    expect([ids(), read(TRASH)]).toEqual([[2, 3, 1], []]);
    // The restored record 1 is now last, at index 2.
    moveEntriesToTrash(key, [2]);
    expect(confirm).not.toHaveBeenCalled();

    fillStorage();
    const before = { ...localStorage };
    moveEntriesToTrash(key, [0]);
    expect(confirm).toHaveBeenCalledOnce();
    // After a no, neither the list nor the trash may differ, nor may anything else in the storage.
    expect({ ...localStorage }).toEqual(before);
    confirm.mockReturnValue(true);
    moveEntriesToTrash(key, [0]);
    // After a yes, record 2 is deleted without a place in the trash. The one entry there is record
    // 1 from before.
    expect([ids(), read(TRASH).length]).toEqual([[3], 1]);
  },
);

// Each row names the key whose write fails and the alerts expected. A failed deletion for good
// shows none.
test.each([
  ['delete a card for good', () => deleteTrashEntryPermanently(0), RECOVERY, []],
  ['restore a card', () => restoreTrashEntry(0), BOARD, ['Restore failed']],
  ['restore a task', () => restoreTrashEntry(1), ARCHIVE, ['Restore failed']],
])('all stays as it was when there is no way to %s', (_what, act, failing, messages) => {
  onTestFinished(() => void vi.restoreAllMocks());
  const alert = vi.spyOn(window, 'alert').mockReturnValue();
  vi.spyOn(console, 'error').mockReturnValue();
  store(TRASH, [trashed({ id: 1, type: 'text' }), trashed({ id: 2 }, ARCHIVE)]);
  const before = { ...localStorage };
  // The real method is kept so that other keys can still be written, among them the trash, which
  // has to be put back after the failure.
  const { setItem } = Storage.prototype;
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(function (this: Storage, key, text) {
    if (key === failing) throw new Error('full');
    setItem.call(this, key, text);
  });
  act();
  expect({ ...localStorage }).toEqual(before);
  expect(alert.mock.calls.flat()).toEqual(messages);
});
