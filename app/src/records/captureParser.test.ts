/*
 * Checks how pasted notes become tasks with sub-tasks, and how dates written in Chinese leave the
 * text and become due dates. Most outlines are compared through a small helper that keeps texts
 * and the ticks of sub-tasks; due dates, and the tick of a task itself, are compared only where
 * whole results are spelled out. The expected dates hold only if today is 18 September 2026 and
 * local time is two hours ahead of UTC, and nothing in these tests sets either.
 */
import { expect, test } from 'vitest';
import { hasTaskText, parseBrainDumpText, parseLeadingDatePhrase } from './captureParser';

/** A task is its text, or its text and those of its sub-tasks; ✓ marks a finished one. */
const outline = (text: string) =>
  parseBrainDumpText(text).map((task) =>
    task.subtasks.length
      ? [task.text, ...task.subtasks.map((subtask) => (subtask.done ? '✓ ' : '') + subtask.text)]
      : task.text,
  );

// Two spaces or a tab make a sub-task, while a single space does not: in `A`, `  b`, tab `c`, `
// d`, the last line starts a task of its own.
test.each([
  [
    'lines are tasks, and a bullet belongs to the one above',
    'Pack\n- socks\nLeave',
    [['Pack', 'socks'], 'Leave'],
  ],
  [
    'a list without a title hangs on its first line',
    '- [x] one\n-two\n3) three',
    [['one', 'two', 'three']],
  ],
  [
    'indented lines belong to the last task, however deep',
    'A\r\n  b\r\n\tc\r\n d',
    [['A', 'b', 'c'], 'd'],
  ],
  [
    'only a dash has a box that can be ticked',
    'A\n- [X] b\n- [ ] c\n* [x] d',
    [['A', '✓ b', 'c', '[x] d']],
  ],
  [
    'dividers, blank lines and empty items are nothing',
    'A\n---\n##\n   \n-\n1.\n- b',
    [['A', 'b']],
  ],
  ['bold text is no bullet', 'A\n**重要** 事项\n* **b** `c` __d__', ['A', ['重要 事项', 'b c d']]],
  [
    'marks go, and links keep their words',
    '## Buy\n> ![](a.png) [tea](https://x.y/z_(1)) now',
    ['Buy', 'tea now'],
  ],
  ['a number that is no item stays', '2026 plan\n3.5 km', ['2026 plan', '3.5 km']],
])('%s', (_rule, text, expected) => {
  expect(outline(text)).toEqual(expected);
});

test('links to cards and tasks come through whole, beside dates and in sub-tasks', () => {
  // The label holds bold marks and a date, and the address holds a double underscore. In plain
  // text these would be taken out, as `__d__` becomes `d` above, so the link must be recognized
  // before marks and dates are.
  const card = '[**Plan** @明天](tavrin://board/a_b__c)';
  expect(parseBrainDumpText(`Read ${card} @明天\n- [x] and [this](tavrin://task/7)`)).toEqual([
    {
      text: `Read ${card}`,
      dueDate: '2026-09-19',
      subtasks: [{ text: 'and [this](tavrin://task/7)', dueDate: null, done: true }],
    },
  ]);
});

test('a date alone is nothing to do', () => {
  expect(hasTaskText('@明天')).toBe(false);
  expect(hasTaskText(' tea @明天')).toBe(true);
});

// A day without a time gives a plain date, and a time gives an instant in UTC: 15:00 tomorrow
// becomes 13:00Z. A time without a day means today, and a bare 三点 is three in the morning. If
// nothing but the date is written, it stays as the text and no date is set.
test.each([
  ['明天下午三点 开会', '开会', '2026-09-19T13:00:00.000Z'],
  ['下周一 9点半交报告', '交报告', '2026-09-21T07:30:00.000Z'],
  ['3天后 取快递', '取快递', '2026-09-21'],
  ['明天', '明天', null],
  ['今天三点一刻开会', '开会', '2026-09-18T01:15:00.000Z'],
  ['晚上8点钟 散步', '散步', '2026-09-18T18:00:00.000Z'],
  ['买牛奶 @明天', '买牛奶', '2026-09-19'],
])('a note that begins with its time: %s', (line, text, date) => {
  expect(parseLeadingDatePhrase(line)).toEqual({ text, date });
});
