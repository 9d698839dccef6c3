/*
 * Checks the title and detail of a link to a task, step, former id or unknown id.
 */
import { expect, test } from 'vitest';
import { getTaskReferenceTitle } from './getTaskReferenceTitle';

/**
 * The expected 12:00 needs a test time zone two hours ahead of UTC.
 */
const createdAt = '2026-09-01T10:00:00Z';
const TASKS = [
  { id: 1, text: 'Tea', createdAt, subtasks: [{ id: 's', text: 'tea ', createdAt }] },
  { id: 2, text: 'Rum', createdAt, previousTaskIds: ['7', '1'] },
  { id: 3, text: '' },
  { id: 5, text: 'Ask [Anna](tavrin://board/17)' },
];

test.each([
  ['1', 'Tea', '1 Sept, 12:00 · 1'],
  ['s', 'tea ', '1 Sept, 12:00 · s'],
  ['7', 'Rum', '1 Sept, 12:00'],
  ['3', 'as written', ''],
  ['4', 'as written', ''],
  ['5', 'Ask Anna', ''],
])('a link to task %s shows "%s" and "%s"', (id, title, detail) => {
  expect(getTaskReferenceTitle(TASKS, id, 'as written', 'en-GB')).toEqual({ title, detail });
});
