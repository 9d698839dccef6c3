/*
 * Checks that a row's drag data survives the trip through a JSON attribute, and that text which is
 * no such payload gives null instead of an error.
 */
import { expect, test } from 'vitest';
import { getScheduleDataAttributes, readTaskDragPayload } from './taskDragPayload';

/**
 * Also what the reader fills in when a payload holds nothing but `taskId` 17.
 */
const task = { taskId: 17, subtaskId: null, type: 'task', status: 'active', originDate: null };

// A sub-task travels under its parent: `taskId` is 17, and its own id '3' stays a text in
// `subtaskId`.
test.each([
  ['a task', { id: 17, text: 'Buy milk', status: 'archived' }, { ...task, status: 'archived' }],
  [
    'a sub-task',
    { id: '3', type: 'subtask', parentId: 17, text: 'Find the list', dueDate: '2026-09-18' },
    { ...task, subtaskId: '3', type: 'subtask', originDate: '2026-09-18' },
  ],
] as const)('the row of %s carries it', (_, item, payload) => {
  const row = getScheduleDataAttributes(item);
  expect(readTaskDragPayload(row['data-schedule-payload'])).toEqual(payload);
  expect(row['data-schedule-text']).toBe(item.text);
});

// A `subtaskId` without a type makes the payload a sub-task. JSON that parses but has no usable
// `taskId`, such as `null` or `[17]`, is refused like broken JSON.
test.each([
  ['{"taskId":17}', task],
  ['{"taskId":17,"subtaskId":3}', { ...task, subtaskId: 3, type: 'subtask' }],
  ['', null],
  ['Buy milk', null],
  ['null', null],
  ['[17]', null],
  ['{"taskId":""}', null],
  ['{"taskId":{"id":17}}', null],
  ['{"taskId":17,"type":"card"}', null],
  ['{"taskId":17,"subtaskId":[3]}', null],
  ['{"taskId":17,"originDate":20260918}', null],
])('a drag that carries %s', (text, payload) => {
  expect(readTaskDragPayload(text)).toEqual(payload);
});
