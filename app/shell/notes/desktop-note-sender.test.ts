/*
 * Tests the note sender together with the real task service and write module, over a plain object
 * that serves as storage. Only the maker of reminders is a mock. Most tests send the same note
 * repeatedly and change the storage in between, to show which records are found again, which are
 * added and under which ids.
 */
import { expect, test, vi } from 'vitest';
import * as writeModule from '../../mcp/tavrin-write';
import type { Task } from '../../src/records/task/task';
import { createDesktopTaskService } from '../tasks/task-service';
import { createDesktopNoteSender } from './desktop-note-sender';

function open() {
  const stored: Record<string, never[]> = {};
  // Writes into `stored` and reports success. A test can make a single call answer false to play a
  // failed write.
  const writeStorageItem = vi.fn(async (key: string, value: unknown) => {
    stored[key] = value as never[];
    return true;
  });
  const service = createDesktopTaskService({
    // A key that was not written yet gives the service's own fallback, as on a first start.
    readStorageItem: async (key, fallback) => stored[key] ?? fallback,
    writeStorageItem,
    writeStorageBatch: async () => {},
    loadWriteModule: async () => writeModule,
  });
  // Derives the answer from the id it is given, so the same task gets the same reminder id.
  const createReminder = vi.fn(async ({ id }: { id: string }) => ({ task: { id: `apple ${id}` } }));
  const send = createDesktopNoteSender(service, { createReminder });
  return { stored, writeStorageItem, service, createReminder, send };
}

// The digest of [0,"brainDump","Buy milk"].
const ID = 'desktop-note-d4b015659033d972acf4763119a188ed65cb805ab44b317af45cd7640ff4308d';

test('a note that is sent twice at once becomes one card, with its text as it is', async () => {
  const { stored, send } = open();
  const note = {
    slot: 0,
    target: 'board',
    text: ' - [ ] Tea\n\n[x](tavrin://task/1) ',
    entries: [],
  };
  // Both sends begin before a card exists, and both must answer with the id of the one card.
  const [first, second] = await Promise.all([send(note), send(note)]);
  expect(first).toMatchObject({ success: true });
  expect(second).toEqual(first);
  // Spaces around the text are gone, but the list mark and the link within it stay as written.
  expect(stored['nefo-pasteboard']).toMatchObject([
    { id: (first as { id: string }).id, content: '- [ ] Tea\n\n[x](tavrin://task/1)' },
  ]);
  // Another text gives another digest, and so a second card.
  await send({ ...note, text: `${note.text}\nMore` });
  expect(stored['nefo-pasteboard']).toHaveLength(2);

  // Archiving the cards makes the next send create one more, and the send after that finds it. In
  // the second round the replacement is archived as well, so the sender has to step past two ids:
  // 2 cards become 3, then 4.
  for (const count of [3, 4]) {
    const archivedAt = '2026-09-18T08:00:00.000Z';
    const cards = (stored['nefo-pasteboard'] ?? []).map((card: object) => ({
      ...card,
      archivedAt,
    }));
    stored['nefo-pasteboard'] = cards as never[];
    await send(note);
    await send(note);
    expect(stored['nefo-pasteboard']).toHaveLength(count);
  }
});

test('all lines of a note become tasks in one write, and those that are missing later in another', async () => {
  const { stored, writeStorageItem, send } = open();
  const subtasks = [{ text: 'Green', done: true, dueDate: null }];
  const entries = [
    { text: 'Buy milk', dueDate: '2026-09-15', subtasks },
    { text: 'Tea' },
    { text: 'Rice' },
  ];
  const note = { slot: 0, target: 'brainDump', text: 'Buy milk', entries };
  // The first write is refused. Nothing may be left of it, and the same note has to succeed
  // afterwards.
  writeStorageItem.mockResolvedValueOnce(false);
  await expect(send(note)).resolves.toEqual({ success: false, error: 'storage_write_failed' });
  expect(stored).toEqual({});

  await expect(Promise.all([send(note), send(note)])).resolves.toEqual([
    { success: true, id: ID },
    { success: true, id: ID },
  ]);
  // One call is the refused write, the other stores the three tasks together. The second of the
  // simultaneous sends adds no write.
  expect(writeStorageItem).toHaveBeenCalledTimes(2);
  const [milk, tea, rice] = stored['nefo-tasks'] as unknown as Task[];
  expect([milk, tea, rice]).toMatchObject([
    { id: ID, text: 'Buy milk', dueDate: '2026-09-15', subtasks: [{ text: 'Green', done: true }] },
    { id: `${ID}-1`, text: 'Tea' },
    { id: `${ID}-2`, text: 'Rice' },
  ]);

  // Tea disappears here without being archived, cancelled or listed as deleted. It therefore comes
  // back under its old id, and the other two stay untouched.
  stored['nefo-tasks'] = [milk, rice] as never[];
  await send(note);
  expect(stored['nefo-tasks']).toMatchObject([{ id: `${ID}-1`, text: 'Tea' }, milk, rice]);
});

// Each function returns the storage keys as they are after the first task has met its fate. The
// cancelled one has a new id, 9, and can be recognised only by previousTaskIds.
test.each<[string, (milk: Task) => Record<string, unknown>]>([
  ['ticked', (milk) => ({ 'nefo-tasks': [{ ...milk, done: true }] })],
  ['archived', (milk) => ({ 'nefo-archived-tasks': [milk] })],
  [
    'cancelled',
    ({ id, ...milk }) => ({
      'nefo-cancelled-tasks': [{ ...milk, id: 9, previousTaskIds: [id] }],
    }),
  ],
  ['deleted', ({ id }) => ({ 'nefo-deleted-ids': { 'nefo-tasks': { [id]: '2026-09-18' } } })],
])('a line whose task is %s becomes a new task, once', async (_fate, settle) => {
  const { stored, send } = open();
  const entries = [{ text: 'Buy milk' }, { text: 'Tea' }];
  const note = { slot: 0, target: 'brainDump', text: 'Buy milk', entries };
  await send(note);
  const [milk, tea] = stored['nefo-tasks'] as unknown as [Task, Task];
  // Only the ticked task stays in `nefo-tasks`. For the other fates the list defaults to empty,
  // and Tea is added back in each case.
  const { 'nefo-tasks': left = [], ...elsewhere } = settle(milk);
  Object.assign(stored, elsewhere, { 'nefo-tasks': [...(left as Task[]), tea] });

  const again = await send(note);
  const [added] = stored['nefo-tasks'] as unknown as Task[];
  expect(added).toMatchObject({ text: 'Buy milk', done: false });
  // The new task can't reuse the id of the settled one, nor that of the second line.
  expect([ID, `${ID}-1`]).not.toContain(added?.id);
  expect(again).toEqual({ success: true, id: added?.id });
  const tasks = stored['nefo-tasks'];
  await expect(send(note)).resolves.toEqual(again);
  // Asks for the very same array, not just an equal one, after the note is sent once more.
  expect(stored['nefo-tasks']).toBe(tasks);
});

test('reminders are handed over in order, with a name of their own in each list', async () => {
  const { stored, service, createReminder, send } = open();
  const entries = [{ text: 'Pay', notes: 'By card', url: 'https://a.example' }, { text: 'File' }];
  const note = { slot: 2, target: 'reminders', text: 'Pay\nFile', entries, reminderListId: 'work' };
  await send(note);
  await send(note);
  await send({ ...note, reminderListId: 'home' });
  // Two sends of two lines give four calls, so the fifth is the first line for the list `home`.
  // The fourth is skipped.
  const [first, next, again, , home] = createReminder.mock.calls.map(([task]) => task);
  expect(first).toEqual({ id: first?.id, listId: 'work', ...entries[0] });
  expect(next).toMatchObject({ id: `${first?.id}-1`, text: 'File' });
  expect(again).toEqual(first);
  // The list is part of the digest, so a reminder in one list is not mistaken for that in another.
  expect(home?.id).not.toBe(first?.id);
  expect(stored).toEqual({});

  const sendWithoutReminders = createDesktopNoteSender(service);
  const refused = { success: false, error: 'reminders_unavailable' };
  await expect(sendWithoutReminders(note)).resolves.toEqual(refused);
});

// One unusable entry refuses the whole note, so it is not sent in part. A blank list id is refused
// too, and not taken for the default list.
test.each([
  [{}],
  [{ slot: 7, target: 'board', text: 'a' }],
  [{ slot: 0, target: 'other', text: 'a' }],
  [{ slot: 0, target: 'board', text: ' \n' }],
  [{ slot: 0, target: 'brainDump', text: 'a', entries: [] }],
  [{ slot: 0, target: 'brainDump', text: 'a', entries: [{ text: 'b' }, null] }],
  [{ slot: 0, target: 'reminders', text: 'a', reminderListId: ' ' }],
])('%j is no note, and nothing is written', async (note) => {
  const { writeStorageItem, createReminder, send } = open();
  await expect(send(note)).resolves.toEqual({ success: false, error: 'invalid_note' });
  expect(writeStorageItem).not.toHaveBeenCalled();
  expect(createReminder).not.toHaveBeenCalled();
});

test('a note that is one task keeps the date that its page has read in it', async () => {
  const { stored, send } = open();
  const dueDate = new Date('2026-09-16T15:00').toISOString();
  // Without entries, the task is made from taskText and dueDate, while `text` still holds the
  // sentence with the time in it.
  await send({ slot: 1, target: 'brainDump', text: '明天下午三点开会', taskText: '开会', dueDate });
  expect(stored['nefo-tasks']).toMatchObject([{ text: '开会', dueDate }]);
});
