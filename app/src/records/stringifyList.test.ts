/*
 * Checks that `stringifyList` gives the text of `JSON.stringify`, for small values and for one
 * nested beyond that function's stack.
 */
import { expect, test } from 'vitest';
import { stringifyList } from './stringifyList';

test.each([
  [[]],
  [
    [
      { id: 1, text: '"修暖气", 5°', due: undefined },
      { id: '2', subtasks: [{ id: 3 }] },
    ],
  ],
  [[null, undefined, 'a', 1, [2, undefined]]],
  [{ id: 1 }],
])('gives the same text as `JSON.stringify`: %j', (value) => {
  expect(stringifyList(value)).toBe(JSON.stringify(value));
  // The second call can use remembered record texts, which must not alter the result.
  expect(stringifyList(value)).toBe(JSON.stringify(value));
});

test('also stores lists that are nested too deeply for `JSON.stringify`', () => {
  const open = '{"a":[null,{"b":"\\"","c":';
  // Each of the 9,000 repeats opens an object and a list, so the value is 18,000 levels deep.
  const deep = `${open.repeat(9e3)}1${'}]}'.repeat(9e3)}`;
  expect(stringifyList([{ id: 1 }, JSON.parse(deep)])).toBe(`[{"id":1},${deep}]`);
});
