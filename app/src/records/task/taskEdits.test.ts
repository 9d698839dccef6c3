import { expect, test } from 'vitest';
import { formatDateForInput } from '../../utils/dateUtils';
import type { Task } from './task';
import { applyEditedDueDate, applyEditedText } from './taskEdits';

const dueDate = '2026-09-19';
const tag = formatDateForInput(dueDate);
const note: Task = { id: 1, text: 'Shop\n  - milk  and  rye\n\nBefore noon', dueDate };

test.each<[string, string, Partial<Task>]>([
  ['an edit that changes nothing keeps every line', `${note.text} ${tag}`, note],
  ['without the date in the text there is none', note.text, { text: note.text, dueDate: null }],
  [
    'a day and a time on two lines are one date',
    'Call Ada @tomorrow\nabout the flat @14:30',
    { text: 'Call Ada\nabout the flat', dueDate: '2026-09-19T12:30:00.000Z' },
  ],
  [
    'the date alone does not delete the words',
    '@today',
    { text: note.text, dueDate: '2026-09-18' },
  ],
])('%s', (_rule, edited, expected) => {
  expect(applyEditedText(note, edited)).toEqual({ ...note, ...expected });
});

test.each([
  ['2026/9/20', '2026-09-20'],
  ['2026/9/20 08:05', '2026-09-20T06:05:00.000Z'],
  [' ', null],
  ['soon', dueDate],
])('the date field turns "%s" into %s', (edited, expected) => {
  expect(applyEditedDueDate(note, edited).dueDate).toBe(expected);
});
