import { expect, test } from 'vitest';
import { normalizeBulletText } from './bulletText';

test.each([
  ['•买菜\r\n● 买菜\r－  买菜', '- 买菜\n- 买菜\n- 买菜'],
  ['*[x]买菜\n+ [ ]\n-[X]  买菜', '- [x] 买菜\n- [ ]\n- [X] 买菜'],
  ['\t· 买菜\n\u3000\u00a0- 买菜\n\t\t- 买菜', '  - 买菜\n  - 买菜\n  - 买菜'],
  ...[
    '-5 度',
    '-',
    '---',
    '+--+---+',
    '   ',
    '\u3000\u3000正文',
    '**重要** 事项',
    '*重要* 事项',
    '——鲁迅',
    '1. 买菜',
  ].map((line) => [line, line]),
])('%j becomes %j', (pasted, text) => {
  expect(normalizeBulletText(pasted as string)).toBe(text);
});
