/*
 * Checks how captured text is split into wording and dates, both in outlines with `@` dates and in
 * lines that open with a time. The expected values assume a clock at 08:24 UTC on 18 September
 * 2026, two hours behind local time: 下午三点 is 15:00 there and 13:00 in UTC.
 */
import { expect, test } from 'vitest';
import { parseBrainDumpText, parseLeadingDatePhrase } from './captureParser';

test('links to cards and tasks stay unchanged, beside dates and in sub-tasks', () => {
  const card = '[**Plan** @明天](tavrin://board/a_b__c)';
  expect(parseBrainDumpText(`Read ${card} @明天\n- [x] and [this](tavrin://task/7)`)).toEqual([
    {
      text: `Read ${card}`,
      dueDate: '2026-09-19',
      subtasks: [{ text: 'and [this](tavrin://task/7)', dueDate: null, done: true }],
    },
  ]);
});

test.each([
  ['明天下午三点 开会', '开会', '2026-09-19T13:00:00.000Z'],
  ['下周一 9点半交报告', '交报告', '2026-09-21T07:30:00.000Z'],
  ['3天后 取快递', '取快递', '2026-09-21'],
  ['半小时后吃药', '吃药', '2026-09-18T08:54:00.000Z'],
  ['大后天 交房租', '交房租', '2026-09-21'],
  ['明天', '明天', null],
  ['1:1 沟通', '1:1 沟通', null],
  ['今天三点一刻开会', '开会', '2026-09-18T01:15:00.000Z'],
  ['晚上8点钟 散步', '散步', '2026-09-18T18:00:00.000Z'],
  ['明天下午3时开会', '开会', '2026-09-19T13:00:00.000Z'],
  ['十五时三刻开会', '开会', '2026-09-18T13:45:00.000Z'],
  ['3时15分开会', '开会', '2026-09-18T01:15:00.000Z'],
  ['8点30吃饭', '吃饭', '2026-09-18T06:30:00.000Z'],
  ['买牛奶 @明天', '买牛奶', '2026-09-19'],
  // Words that only look like a time.
  ['3时代的歌单', '3时代的歌单', null],
  ['一时想不起来', '一时想不起来', null],
  ['今天一点都没做', '一点都没做', '2026-09-18'],
  ['下周一起吃饭', '下周一起吃饭', null],
  ['明天三点一起吃饭', '一起吃饭', '2026-09-19T01:00:00.000Z'],
  ['8点20分钟冥想', '20分钟冥想', '2026-09-18T06:00:00.000Z'],
])('a note that begins with its time: %s', (line, text, date) => {
  // A line of only 明天 keeps its text and gets no date, since nothing would remain as the task.
  expect(parseLeadingDatePhrase(line)).toEqual({ text, date });
});
