/*
 * Checks which stored time becomes the label of a completed or cancelled task, and when the label
 * stays empty.
 */
import { expect, test } from 'vitest';
import type { Task } from '../../../records/task/task';
import { getTaskTimeLabel } from './getTaskTimeLabel';

/**
 * 12:05 UTC is expected as 14:05, so these cases need a local time zone two hours ahead of UTC in
 * May.
 */
const DONE_AT = '2026-05-01T12:05:00.000Z';

test.each<[string, Partial<Task>, 'completed' | 'cancelled', string]>([
  [
    'due at a time',
    { dueDate: '2026-05-01T07:30:00.000Z', completedAt: DONE_AT },
    'completed',
    '09:30',
  ],
  ['done on its due day', { dueDate: '2026-05-01', completedAt: DONE_AT }, 'completed', '14:05'],
  ['done on another day', { dueDate: '2026-05-02', completedAt: DONE_AT }, 'completed', ''],
  ['done without a due date', { completedAt: DONE_AT }, 'completed', '14:05'],
  ['done on a day without a time', { completedAt: '2026-05-01' }, 'completed', ''],
  [
    'cancelled',
    { dueDate: '2026-05-02T07:30:00.000Z', cancelledAt: DONE_AT },
    'cancelled',
    '14:05',
  ],
])('%s', (_case, times, state, label) => {
  expect(getTaskTimeLabel({ id: 1, text: 'Call Ada', ...times }, state)).toBe(label);
});
