import { expect, test } from 'vitest';
import { applyChange, findChange } from './text-change';

test.each([
  ['[1,2]', '[1,5,2]', '5,'],
  ['aaa', 'aaaa', 'a'],
  ['', 'Tea', 'Tea'],
  ['Tea', 'Tea', ''],
  // Half a character would not survive the way to a page.
  ['a😀b', 'a😁b', '😁'],
  ['a😀b', 'a🤀b', '🤀'],
])('from %j to %j only %j travels', (before, after, text) => {
  const change = findChange(before, after);
  expect(change.text).toBe(text);
  expect(applyChange(before, change)).toBe(after);
  expect(applyChange(after, findChange(after, before))).toBe(before);
});
