/*
 * Checks that a list read from changed text equals what JSON.parse would give, while records that
 * didn't change stay the objects of the former list. Text that is not JSON must still throw.
 */
import { expect, test } from 'vitest';
import { parseChanged } from './parseChanged';

/**
 * The brackets, the comma and the quotes within this text must not pass for the borders of a
 * record.
 */
const A = { id: 1, text: 'a,{"id":1}]' };
const B = { id: 2, steps: [{ id: 3 }, { id: 4 }] };
const C = { id: 4 };
const NEW = { id: 5, text: '[茶]' };

test.each([
  ['an edit', [A, NEW, C], [A, C]],
  ['an addition', [A, B, NEW, C], [A, B, C]],
  ['a new first one', [NEW, A, B, C], [A, B, C]],
  ['a new last one', [A, B, C, NEW], [A, B, C]],
  ['a removal', [A, C], [A, C]],
  ['the removal of the last one', [A, B], [A, B]],
  ['two edits', [NEW, B, { id: 6 }], [B]],
  ['another order', [C, B, A], [A, B, C]],
  ['the removal of all', [], []],
  ['a copy', [A, A, B, C], [A, B, C]],
])(
  'after %s, the list equals the stored one, and unchanged records stay the same objects',
  (_change, next, kept) => {
    const list = parseChanged([A, B, C], JSON.stringify(next)) as object[];
    expect(list).toEqual(next);
    // Looks for the same objects, since toEqual would accept equal copies, too.
    expect([A, B, C].filter((entry) => list.includes(entry))).toEqual(kept);
  },
);

test.each(['{"a":[1]}', '[ {"id":4} ]', 'null', '[[1],[2]]'])('%s is read as usual', (text) => {
  expect(parseChanged([A, C], text)).toEqual(JSON.parse(text));
});

test.each([
  '',
  '[',
  `[${JSON.stringify(A)},]`,
  `[ ,${JSON.stringify(C)}]`,
  '[{"id":4}],[{"id":4}]',
])('%s is refused, since it is not JSON', (text) => {
  expect(() => parseChanged([A, C], text)).toThrow(SyntaxError);
});
