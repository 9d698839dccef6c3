import { expect, test } from 'vitest';
import { recordEdit, startHistory, undoEdit } from './editHistory';

test('undo takes back a typed word at once', () => {
  let history = startHistory('');
  for (let length = 1; length <= 6; length++) {
    const value = 'Tea up'.slice(0, length);
    history = recordEdit(history, { value, offsets: [length, length] });
  }
  const undone: string[] = [];
  for (let step = undoEdit(history); step; step = undoEdit(step)) undone.push(step.current.value);
  expect(undone).toEqual(['Tea ', 'Tea', '']);
});
