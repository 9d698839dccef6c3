/*
 * Checks that pasted bullets become Markdown lists while code, links, dividers and ordinary signs
 * stay as they are.
 */
import { expect, test } from 'vitest';
import { normalizeBulletText } from './bulletText';

// The second group pairs each text with itself, as it must not change. In the fourth row, two tabs
// count as four blanks, which is too deep for a first item, so it is indented by two.
test.each([
  ['•买菜\r\n• 买菜\r－  买菜', '- 买菜\n- 买菜\n- 买菜'],
  ['● 交房租\n- 买灯泡\n● 给银行打电话', '- ● 交房租\n- 买灯泡\n- ● 给银行打电话'],
  ['*[x]买菜\n+ [ ]\n-[X]  买菜', '- [x] 买菜\n- [ ]\n- [X] 买菜'],
  ['\t\t· 买菜\n\u3000\u00a0- 买菜\n\t\t- 买菜', '  - 买菜\n  - 买菜\n    - 买菜'],
  ['• 1\n\t• 2\n\t\t• 3\n\t\t\t• 4\n\t• 2', '- 1\n  - 2\n    - 3\n      - 4\n  - 2'],
  ['1. 1\n  • 2\n        • 3\n2. 1\n  1. 2', '1. 1\n   - 2\n        - 3\n2. 1\n   1. 2'],
  ['• 1\n\n正文\n\n    • 1', '- 1\n\n正文\n\n  - 1'],
  ['• a `b\n• c` d\n• [e\n• f](g)', '- a `b\n- c` d\n- [e\n- f](g)'],
  ['+便宜\n-远\n*重要', '+ 便宜\n- 远\n* 重要'],
  ...[
    '* 重要',
    '-D?0sR1NC;4H&',
    '*a`b7\n+c`d',
    'a:\n  b:\n      - c\n    *d',
    '+ 便宜\n- 远\n+ 安静',
    '->下一站',
    '-5 度',
    '-',
    '---',
    '+--+---+',
    '   ',
    '\u3000\u3000正文',
    '**重要** 事项',
    '*重要* 事项',
    '——鲁迅',
    '— Whole Earth Catalog',
    '●完成 ○未完成',
    '● 交房租\n● 给银行打电话',
    '-v shows the version\n*.txt must stay',
    '1. 买菜',
    '- 1\n    - 2\n        - 3',
    '- 1\n  - 2\n正文\n    - 3',
    '```diff\n-old\n+new\n\n• ``\n```',
    '- ~~~\n  -old\n  ```\n  +new',
    'a `git diff\n-old\n+new` b',
    '[a\n-b](https://a.example) [a](b\n-c)',
    '- [x](https://a.example)',
  ].map((line) => [line, line]),
])('%j becomes %j', (pasted, text) => {
  expect(normalizeBulletText(pasted as string)).toBe(text);
  // Normalizing twice must equal normalizing once, because texts are normalized when a card is
  // created and again when its text is read.
  expect(normalizeBulletText(text as string)).toBe(text);
});
