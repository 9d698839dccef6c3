/*
 * Checks which line of a card's text is toggled and that all other characters, such as a carriage
 * return at a line's end, stay as they were. The optional last value of a case is the pressed
 * line, counted from 1.
 */
import { expect, test } from 'vitest';
import type { BoardItem } from '../../records/card/boardItem';
import { toggleChecklistLine } from './toggleChecklistLine';

test.each<[string, string, string, boolean, string, number?]>([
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
  ['takes the line that was pressed', '- [ ] a\n- [ ] a', 'a', false, '- [ ] a\n- [x] a', 2],
  ['finds the line again where others came before it', 'b\n- [ ] a', 'a', false, 'b\n- [x] a', 1],
  ['takes a pressed line of any list', 'b\n> 2. [x] a', 'a', true, 'b\n> 2. [ ] a', 2],
  ['leaves a line whose words are not equal', '- [ ] **cup**', 'cup', false, '- [ ] **cup**'],
  ['leaves numbered lines', '1. [ ] cup', 'cup', false, '1. [ ] cup'],
])('%s', (_rule, content, text, checked, expected, line) => {
  const card: BoardItem = { id: 1, type: 'text', content };
  // Without a pressed line, or if that line does not match, the search takes only boxes after `-`
  // or `*`, so `1. [ ] cup` stays unchanged.
  const toggled = toggleChecklistLine(card, text, checked, 'now', line);
  // Where no line matches, the card must not get an `updatedAt` either.
  expect(toggled).toEqual(
    content === expected ? card : { ...card, content: expected, updatedAt: 'now' },
  );
});
