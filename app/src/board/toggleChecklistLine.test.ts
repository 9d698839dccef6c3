/*
 * Runs the function on one text card per row: the content, the words beside the box, the state
 * shown before the press, and the content expected after it. No line number is given, so the
 * search by words is tested.
 */
import { expect, test } from 'vitest';
import type { BoardItem } from '../records/card/boardItem';
import { toggleChecklistLine } from './toggleChecklistLine';

test.each<[string, string, string, boolean, string]>([
  [
    'ticks a box and keeps the rest',
    'Tea\r\n* [ ] cup \r\nend',
    'cup',
    false,
    'Tea\r\n* [x] cup \r\nend',
  ],
  ['clears a box', '- [X] cup', 'cup', true, '- [ ] cup'],
  [
    'takes the first of equal lines in that state',
    '- [x] a\n  - [ ] a\n- [ ] a',
    'a',
    false,
    '- [x] a\n  - [x] a\n- [ ] a',
  ],
  ['leaves a line whose words are not equal', '- [ ] **cup**', 'cup', false, '- [ ] **cup**'],
  ['leaves numbered lines', '1. [ ] cup', 'cup', false, '1. [ ] cup'],
])('%s', (_rule, content, line, checked, expected) => {
  const card: BoardItem = { id: 1, type: 'text', content };
  const toggled = toggleChecklistLine(card, line, checked, 'now');
  // A change must also set updatedAt, and an untouched card must not get one.
  expect(toggled).toEqual(
    content === expected ? card : { ...card, content: expected, updatedAt: 'now' },
  );
});
