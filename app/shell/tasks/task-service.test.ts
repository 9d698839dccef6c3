/*
 * Drives the task service over a plain object that stands for page storage, with the real write
 * module in between. Each test looks at what ends up in that object and how often the write
 * functions were called. Together they pin down limits, the order of writes, refused changes from
 * old versions, moves to the archive and the ban on writing. The last table checks separately how
 * a time is taken out of the text of a new task.
 */
import { expect, test, vi } from 'vitest';
import * as writeModule from '../../mcp/tavrin-write';
import { createDesktopTaskService, desktopEntityVersion } from './task-service';
import { createdTaskText } from './tavrin-task-text';

const TASKS = 'nefo-tasks';

/** Page storage, and a service that writes there. */
function open(stored: Record<string, unknown> = {}) {
  const refreshSnapshot = vi.fn(async () => {});
  const writeStorageItem = vi.fn(async (key: string, value: unknown, _options: object) => {
    stored[key] = value;
    return true;
  });
  const writeStorageBatch = vi.fn(async (writes: readonly { key: string; value: unknown }[]) => {
    for (const { key, value } of writes) stored[key] = value;
  });
  let isAllowed = true;
  const service = createDesktopTaskService({
    // A stored text is parsed like JSON, so a damaged one makes the read fail. Other values pass
    // as they are, and the fallback stands in for a missing key.
    readStorageItem: async (key, fallback) =>
      typeof stored[key] === 'string' ? JSON.parse(stored[key]) : (stored[key] ?? fallback),
    writeStorageItem,
    writeStorageBatch,
    refreshSnapshot,
    loadWriteModule: async () => writeModule,
    isWriteAllowed: () => isAllowed,
  });
  const forbid = () => {
    isAllowed = false;
  };
  return { stored, service, writeStorageItem, writeStorageBatch, refreshSnapshot, forbid };
}
const makeTasks = (length: number, done = true) =>
  Array.from({ length }, (_, id) => ({ id, text: 'Tea', done }));

test('a full list takes no new task, but a task that it has is still answered', async () => {
  const { stored, service, writeStorageItem, refreshSnapshot } = open({
    [TASKS]: makeTasks(4998, false),
  });
  // 4998 tasks and three new ones would make 5001, so none of the three is added. The two in the
  // next call fill the list to exactly 5000.
  await expect(service.createTask({ input: 'a\nb\nc' })).rejects.toThrow('task_limit_reached');
  await service.createTask({ input: 'a\nb' });
  expect(stored[TASKS]).toHaveLength(5000);
  await expect(service.createTask({ text: 'c' })).rejects.toThrow('task_limit_reached');
  // The id `'7'` matches the stored number 7, so nothing needs to be added and the full list is no
  // obstacle. One unknown id in the same call is enough to have all of it refused.
  await service.createTasks([{ id: '7', text: 'c' }]);
  const more = [
    { id: '7', text: 'c' },
    { id: 'new', text: 'd' },
  ];
  await expect(service.createTasks(more)).rejects.toThrow('task_limit_reached');
  // The answer is the stored task with `Tea`, not the text that was sent.
  await expect(service.createTask({ id: 7, text: 'c' })).resolves.toEqual({
    task: { id: 7, text: 'Tea', done: false },
  });
  // Only the call that filled the list has written. Repeated and refused ones leave both storage
  // and snapshot alone.
  expect(writeStorageItem).toHaveBeenCalledTimes(1);
  expect(refreshSnapshot).toHaveBeenCalledTimes(1);
});

test('writes run one after the other, also after one has failed', async () => {
  const { stored, service, writeStorageItem } = open({ [TASKS]: [{ id: 42, text: 'Tea' }] });
  writeStorageItem.mockRejectedValueOnce(new Error('storage_conflict'));
  // All four start without waiting. The first fails to write, the second adds `a`, the third finds
  // it there and adds no duplicate, and the change still reaches task 42 through the text `'42'`.
  const outcomes = await Promise.allSettled([
    service.createTask({ id: 'a', text: 'Rice' }),
    service.createTask({ id: 'a', text: 'Rice' }),
    service.createTask({ id: 'a', text: 'Rice' }),
    service.updateTask('42', { done: true }),
  ]);
  expect(outcomes.map(({ status }) => status)).toEqual([
    'rejected',
    'fulfilled',
    'fulfilled',
    'fulfilled',
  ]);
  expect(stored[TASKS]).toMatchObject([{ id: 'a' }, { id: 42, done: true }]);
});

test('a change from an older version is refused', async () => {
  const task = { id: 1, text: 'Tea' };
  const { service } = open({ [TASKS]: [task] });
  const expectedVersion = desktopEntityVersion(task);
  expect(expectedVersion).toMatch(/^[\da-f]{64}$/);
  // This changes the content and with it the version, so the same `expectedVersion` no longer fits
  // below. A task that doesn't exist is refused with the same error.
  await service.updateTask(1, { text: 'Rice' }, { expectedVersion });
  const again = service.updateTask(1, { text: 'Milk' }, { expectedVersion });
  await expect(again).rejects.toThrow('storage_conflict');
  const gone = service.updateTask(2, { text: 'Milk' }, { expectedVersion });
  await expect(gone).rejects.toThrow('storage_conflict');
});

test('a task moves to the archive in one step', async () => {
  const { stored, service, writeStorageBatch } = open({ [TASKS]: makeTasks(2) });
  await service.archiveTask('1');
  expect(stored).toMatchObject({
    [TASKS]: [{ id: 0 }],
    'nefo-archived-tasks': [{ id: 1 }],
    'nefo-deleted-ids': { [TASKS]: { 1: expect.any(String) } },
  });
  // All three keys travel in one batch, each with the value that was read before, here the list
  // that still has both tasks.
  expect(writeStorageBatch.mock.calls[0]?.[0]).toMatchObject([
    { key: TASKS, expectedValue: makeTasks(2) },
    { key: 'nefo-archived-tasks', expectedValue: [] },
    { key: 'nefo-deleted-ids', expectedValue: {} },
  ]);
  // 10,000 archived tasks are the limit, so one more is refused.
  stored['nefo-archived-tasks'] = makeTasks(10_000);
  await expect(service.archiveTask(0)).rejects.toThrow('archived_task_limit_reached');
});

test('nothing is written if the user forbids it or the list is damaged', async () => {
  // An object in place of the list is refused just like a text that can't be parsed. Neither may
  // be overwritten with a new list.
  const { stored, service, writeStorageItem, forbid } = open({ [TASKS]: { 0: 'Tea' } });
  await expect(service.createTask({ text: 'Tea' })).rejects.toThrow('storage_invalid');
  stored[TASKS] = '[{"text": Tea}]';
  await expect(service.createTask({ text: 'Tea' })).rejects.toThrow('storage_invalid');
  stored[TASKS] = [];
  // Writes are forbidden after the first question, but before the write.
  const canWrite = vi.fn(() => false).mockReturnValueOnce(true);
  // The list is valid by now, so only the second answer of `canWrite` can cause this error.
  await expect(service.createTask({ text: 'Tea' }, { canWrite })).rejects.toThrow(
    'writes_disabled',
  );
  forbid();
  await expect(service.createBoardItem({ content: 'Tea' })).rejects.toThrow('writes_disabled');
  expect(writeStorageItem).not.toHaveBeenCalled();
});

// A time leaves the text only if it agrees with the due time: `下午三点` goes at 15:00 but stays at
// 16:00. A text that is nothing but a time keeps it, or the task would have no name.
test.each([
  ['明天下午三点开会', '15:00', '开会'],
  ['明天下午三点开会', '16:00', '明天下午三点开会'],
  ['开会（15:00 提醒）', '15:00', '开会'],
  ['9点半的早餐 ( 9:30 提醒 )', '09:30', '早餐'],
  ['凌晨十二点睡觉', '00:00', '睡觉'],
  ['晚上八点二十分 散步', '20:20', '散步'],
  [' 下午三点 ', '15:00', '下午三点'],
])('%s, due at %s, is called %s', (text, time, called) => {
  expect(createdTaskText(text, `2026-09-19T${time}:00`)).toBe(called);
  // A due date without a time changes nothing, not even the blanks around the text.
  expect(createdTaskText(text, '2026-09-19')).toBe(text);
});
