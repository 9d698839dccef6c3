/*
 * Checks how edited text and the text of the date field are turned back into a task's words and
 * due date. The editor shows both on one line, so many cases are about where the date ends and the
 * words begin. Others pass the state in which the editor opened, to merge the edit with changes
 * stored since. The expected values need a clock on 18 September 2026 and a time zone two hours
 * ahead of UTC: 14:30 becomes 12:30Z.
 */
import { expect, test } from 'vitest';
import { formatDateForInput } from '../../utils/dateUtils';
import type { Task } from './task';
import { applyEditedDueDate, applyEditedText } from './taskEdits';

const dueDate = '2026-09-19';
const tag = formatDateForInput(dueDate);
/**
 * The indents, double blanks and empty line would show any loss if an unchanged text were rebuilt
 * from its parsed words.
 */
const note: Task = { id: 1, text: 'Shop\n  - milk  and  rye\n\nBefore noon', dueDate };

test.each<[string, string, Partial<Task>]>([
  ['an edit that changes nothing keeps every line', `${note.text} ${tag}`, note],
  [
    'deleting the date from the text removes it from the task',
    note.text,
    { text: note.text, dueDate: null },
  ],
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

/**
 * The editor writes only hours and minutes. The 15 seconds survive only if an untouched date is
 * taken from the task and not parsed again.
 */
const HALF_PAST_TWO = '2026-09-20T12:30:15.000Z';

test.each([
  ['2026-09-20', '买牛奶 @2026.9.20和面包', '买牛奶和面包', '2026-09-20'],
  ['2026-09-20', '买牛奶 @2026.9.20，和面包。', '买牛奶，和面包。', '2026-09-20'],
  ['2026-09-20', '买牛奶 @2026.9.20and bread', '买牛奶 and bread', '2026-09-20'],
  ['2026-09-02', '买牛奶 @2026.9.25个苹果', '买牛奶 5个苹果', '2026-09-02'],
  ['2026-09-02', '买牛奶 @2026.9.25', '买牛奶', '2026-09-25'],
  ['2026-09-20', '买牛奶 @2026.9.21和面包', '买牛奶和面包', '2026-09-21'],
  ['2026-09-20', '买牛奶 @2026.9.20下午3点', '买牛奶', '2026-09-20T13:00:00.000Z'],
  ['2026-09-20', '@tomorrow 买牛奶 @2026.9.20', '买牛奶', '2026-09-19'],
  ['2026-09-20', '@3pm 买牛奶 @2026.9.20\n面包', '买牛奶\n面包', '2026-09-20T13:00:00.000Z'],
  [HALF_PAST_TWO, '@15:00 买牛奶 @2026.9.20 @14:30', '买牛奶', '2026-09-20T13:00:00.000Z'],
  [HALF_PAST_TWO, '买牛奶 @2026.9.20 @14:30和面包', '买牛奶和面包', HALF_PAST_TWO],
  [HALF_PAST_TWO, '买牛奶 @2026.9.20 @14:30？', '买牛奶？', HALF_PAST_TWO],
  [HALF_PAST_TWO, 'Milk @2026.9.20 @14:30...', 'Milk...', HALF_PAST_TWO],
  [HALF_PAST_TWO, '买牛奶 @2026.9.20和面包', '买牛奶和面包', '2026-09-20'],
  ['2026-09-20T07:00:00.000Z', 'Film @2026.9.20 @09:002', 'Film 2', '2026-09-20T07:00:00.000Z'],
  [HALF_PAST_TWO, 'Film @2026.9.20 @15:0030 people', 'Film 30 people', '2026-09-20T13:00:00.000Z'],
  ['2026-09-02', 'Film @2026.9.25 tickets', 'Film 5 tickets', '2026-09-02'],
  ['2026-09-02', 'Film @2026.9.25 @15:00', 'Film', '2026-09-25T13:00:00.000Z'],
  [null, '买牛奶 @2026.9.20和面包', '买牛奶 @2026.9.20和面包', null],
])('in a task due %s, "%s" reads "%s", due %s', (dueDate, edited, text, expected) => {
  const task = { id: 1, text: '买牛奶', dueDate };
  expect(applyEditedText(task, edited)).toEqual({ id: 1, text, dueDate: expected });
});

// Saving the same text again must not touch the task. Only a real edit moves the date from the
// words into `dueDate`.
test('a date that stands in a stored text becomes that of the task with the next edit', () => {
  const task = { id: 1, text: 'Call @2026.9.20 Ada', dueDate: null };
  expect(applyEditedText(task, task.text)).toEqual(task);
  const edited = { id: 1, text: 'Call Ada twice', dueDate: '2026-09-20' };
  expect(applyEditedText(task, `${task.text} twice`)).toEqual(edited);
});

// Here the other window added "or Mira" and moved the day from the 20th to the 22nd. A day edited
// in both places takes the value typed here, while an untouched day keeps the stored one. If only
// a time was added here, it joins the stored day: 8:05 on the 22nd.
test('an edit changes only what was edited, whatever another window changed since', () => {
  const opened = { text: 'Call Ada', dueDate: '2026-09-20' };
  const stored = { id: 1, text: 'Call Ada or Mira', dueDate: '2026-09-22' };
  expect(applyEditedText(stored, 'Call Ada @2026.9.21', opened)).toEqual({
    ...stored,
    dueDate: '2026-09-21',
  });
  expect(applyEditedText(stored, 'Write to Ada @2026.9.20', opened)).toEqual({
    ...stored,
    text: 'Write to Ada or Mira',
  });
  const dueDate = '2026-09-22T06:05:00.000Z';
  expect(applyEditedText(stored, 'Call Ada @2026.9.20 @8:05', opened)).toEqual({
    ...stored,
    dueDate,
  });
  expect(applyEditedDueDate(stored, '2026/09/20 08:05', opened)).toEqual({ ...stored, dueDate });
});

// The longest run of leading words that reads as a date is taken, and the rest goes behind the
// task's text. A time alone uses the day of the task, so 5pm falls on the 19th. In `08:052` the
// time ends after two digits of minutes, and the 2 begins the next word.
test.each([
  ['2026/9/20', '2026-09-20', ''],
  ['2026/9/20 08:05', '2026-09-20T06:05:00.000Z', ''],
  ['@2026.9.20 @8:05', '2026-09-20T06:05:00.000Z', ''],
  ['5pm', '2026-09-19T15:00:00.000Z', ''],
  [' ', null, ''],
  ['2026/9/20 8:05 with cake', '2026-09-20T06:05:00.000Z', ' with cake'],
  ['2026/09/20 08:052 tickets', '2026-09-20T06:05:00.000Z', ' 2 tickets'],
  ['soon', dueDate, ' soon'],
])('the date field turns "%s" into the date %s and adds "%s"', (edited, expected, words) => {
  const { dueDate, text } = applyEditedDueDate(note, edited);
  expect([dueDate, text]).toEqual([expected, note.text + words]);
});
