/*
 * Checks the three exports of the module with tables of examples: whole outlines, the cleaning of
 * one line, and the pattern of list items. Each row is a test of its own.
 */
import { expect, test } from 'vitest';
import { parseBrainDumpInput, SUBTASK_PREFIX_REGEX, stripMarkdownSyntax } from './brainDumpInput';

/**
 * Writes the result in short: a task is its text, or a list of its text and those of its sub-tasks.
 * ✓ marks a finished one.
 */
const outline = (text: string) =>
  parseBrainDumpInput(text).map((task) =>
    task.subtasks.length
      ? [task.text, ...task.subtasks.map((subtask) => (subtask.done ? '✓ ' : '') + subtask.text)]
      : task.text,
  );

// Each row holds a rule, which only names the test, the input and its outline. Among the counted
// numbers, 42 exceeds 0 + 1 and starts a task, 1 and 2 become its sub-tasks, and 7 exceeds 2 + 1,
// so it starts the next task.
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
  ['bold text is no bullet', 'A\n**重要** 事项\n* **b**', ['A', ['重要 事项', 'b']]],
  ['emphasis is no bullet', 'A\n*重要* 事项\n*b\n* 2 * 3', ['A', ['*重要* 事项', 'b', '2 * 3']]],
  [
    'the day of a date is no list number',
    '3. Mai Zahnarzt\n12. May rent\n1. Mayor\n2. tea',
    ['3. Mai Zahnarzt', ['12. May rent', 'Mayor', 'tea']],
  ],
  [
    'only numbers that count up are those of a list',
    '42) answer\n1. tea\n2. milk\n7. eggs',
    [['42) answer', 'tea', 'milk'], '7. eggs'],
  ],
  ['a heading is a task like any other line', '## Buy\n> tea', ['Buy', 'tea']],
])('%s', (_rule, text, expected) => {
  expect(outline(text)).toEqual(expected);
});

// The mapped rows expect their own text back, since their signs are no markup.
test.each([
  ['> **milk** `and` __green tea__', 'milk and green tea'],
  ['[![logo](a.png)](https://x.y/z_(1)) ![](b.png)', 'logo'],
  ['[Anna](mother) [Tom](p. 5)', '[Anna](mother) [Tom](p. 5)'],
  ...[
    '2**10 and 2**3',
    '2 ** 3 ** 2',
    'Film ***** or ****?',
    'edit __init__.py',
    'Wifi __x9__',
    '酒店****很好，比****好',
    '> 100 € ask Tom',
    '# of guests: 12',
  ].map((text) => [text, text]),
  ['***', ''],
])('%s reads as "%s"', (markdown, text) => {
  expect(stripMarkdownSyntax(markdown)).toBe(text);
});

// `undefined` stands for a line that is no list item. In `12.5 km` no space follows the dot, and
// in `-5 °C` and `*31#` a digit follows the sign.
test.each([
  ['- [X] tea', 'tea'],
  ['•tea', 'tea'],
  ['12) tea', 'tea'],
  ['**tea** time', undefined],
  ['12.5 km', undefined],
  ['-5 °C tonight', undefined],
  ['*31# then call', undefined],
])('the list item %s holds %s', (line, content) => {
  // Without a match `exec` gives null, which the optional chain turns into `undefined`.
  expect(SUBTASK_PREFIX_REGEX.exec(line)?.groups?.content).toBe(content);
});
