/*
 * Checks the text of copied tasks in Markdown, in plain text and with the default settings.
 */
import { expect, test } from 'vitest';
import type { Task } from '../../../records/task/task';
import { formatCopiedTasks } from './formatCopiedTasks';

/**
 * The last subtask is due at 23:30 UTC on the 6th but expected as the 7th, so the test needs a
 * time zone ahead of UTC.
 */
const done: Task = {
  id: 1,
  text: 'Move house',
  done: true,
  dueDate: '2026-03-05',
  subtasks: [
    { id: 2, text: 'Pack', done: true },
    { id: 3, text: 'Hand over', dueDate: '2026-03-06T23:30:00.000Z' },
  ],
};
/**
 * Despite `done`, its box is expected empty.
 */
const cancelled: Task = { id: 4, text: 'Call Ada', done: true, cancelledAt: '2026-03-01' };

test.each([
  [
    { copyFormat: 'markdown', copyDatePrefix: true },
    '- [x] 26-03-05 Move house\n  - [x] Pack\n  - [ ] 26-03-07 Hand over\n\n- [ ] Call Ada',
  ],
  [
    { copyFormat: 'text', copyDatePrefix: true },
    '26-03-05 Move house\n  [Done] Pack\n  26-03-07 [Todo] Hand over\n\nCall Ada',
  ],
  [{}, '- [x] Move house\n  - [x] Pack\n  - [ ] Hand over\n\n- [ ] Call Ada'],
])('tasks are copied with %o', (settings, text) => {
  expect(formatCopiedTasks([done, cancelled], settings)).toBe(text);
});
