/*
 * Feeds typed pieces to `recordEdit` one by one, the caret behind each, then undoes until
 * `undoEdit` gives null. The texts met on the way show which pieces were joined into one entry.
 */
import { expect, test } from 'vitest';
import { recordEdit, startHistory, undoEdit } from './editHistory';

test.each([
  ['letters', [...'Tea up'], ['Tea', '']],
  ['Chinese words', ['今天', '下午', '。'], ['今天下午', '今天', '']],
])('undo takes back whole words of typed %s', (_what, typed, expected) => {
  let history = startHistory('');
  for (const text of typed) {
    const value = history.current.value + text;
    history = recordEdit(history, { value, offsets: [value.length, value.length] });
  }
  const undone: string[] = [];
  for (let step = undoEdit(history); step; step = undoEdit(step)) undone.push(step.current.value);
  expect(undone).toEqual(expected);
});
