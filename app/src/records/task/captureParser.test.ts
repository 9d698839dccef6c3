import { expect, test } from 'vitest';
import { hasTaskText, parseBrainDumpText, parseLeadingDatePhrase } from './captureParser';

test('links to cards and tasks come through whole, beside dates and in sub-tasks', () => {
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

test.each([
  ['明天下午三点 开会', '开会', '2026-09-19T13:00:00.000Z'],
  ['下周一 9点半交报告', '交报告', '2026-09-21T07:30:00.000Z'],
  ['3天后 取快递', '取快递', '2026-09-21'],
  ['大后天 交房租', '交房租', '2026-09-21'],
  ['明天', '明天', null],
  ['1:1 沟通', '1:1 沟通', null],
  ['今天三点一刻开会', '开会', '2026-09-18T01:15:00.000Z'],
  ['晚上8点钟 散步', '散步', '2026-09-18T18:00:00.000Z'],
  ['买牛奶 @明天', '买牛奶', '2026-09-19'],
])('a note that begins with its time: %s', (line, text, date) => {
  expect(parseLeadingDatePhrase(line)).toEqual({ text, date });
});
