/*
 * Checks which text serves as a card's title and how its comments are put in order. Both functions
 * must cope with stored data that breaks the types, such as numbers, null entries and unreadable
 * dates, so those cases are built with `JSON.parse`, which passes the type checker.
 */
import { expect, test } from 'vitest';
import { BOARD_ORIGINAL_NOTE, type BoardItem, getItemThoughts } from './boardItem';
import { getBoardItemTitle } from './boardItemTitle';

// The rows follow the order of the sources: own title, page title, file name, content, fallback.
// An image's content is skipped, since a data URL is no title.
test.each<[string, Partial<BoardItem> | null, string]>([
  ['the card’s own title comes first', { title: 'Tea', metadata: { title: 'Shop' } }, 'Tea'],
  [
    'the title of the linked page comes next',
    { metadata: { title: 'Shop' }, content: 'https://a.test' },
    'Shop',
  ],
  [
    'the first line with text follows, without Markdown',
    { content: '\n \n## [Tea](https://a.test)\nCup' },
    'Tea',
  ],
  ['a hashtag is not a heading', { content: '#tea time' }, '#tea time'],
  ['a long line is cut', { content: 'x'.repeat(200) }, 'x'.repeat(120)],
  [
    'an image shows its file name',
    { type: 'image', content: 'data:,', filename: 'cup.png' },
    'cup.png',
  ],
  ['an image without a name', { type: 'image', content: 'data:,' }, 'Board'],
  ['a text without letters', { content: ' \n## ' }, 'Board'],
  ['a number that another program stored as the text', JSON.parse('{ "content": 42 }'), '42'],
  ['a missing card', null, 'Board'],
])('title: %s', (_case, card, title) => {
  // The `&&` lets null through as null; spreading it would produce an empty card instead of a
  // missing one.
  expect(getBoardItemTitle(card && { id: 1, type: 'text', content: '', ...card })).toBe(title);
});

test('thoughts follow the card’s older note in the order of their times', () => {
  const card: BoardItem = JSON.parse(`{
    "id": 1, "type": "text", "content": "Tea", "createdAt": "2026-09-02", "note": "Cup",
    "thoughts": [
      { "id": "c", "content": "Black", "createdAt": "2026-09-03" },
      { "id": "b", "content": "Green", "createdAt": "someday" },
      { "id": "a", "content": "White", "createdAt": "2026-09-01" },
      { "id": "x", "content": 5 },
      null
    ]
  }`);
  // `someday` cannot be read as a date, so that thought takes the card's own date, 2 September,
  // and lands between the 1st and the 3rd. The note comes first although `a` is older. Entries
  // without a text are dropped. `toEqual` is needed here because the note also carries an
  // undefined `updatedAt`.
  expect(getItemThoughts(card)).toEqual([
    { id: BOARD_ORIGINAL_NOTE, content: 'Cup', createdAt: '2026-09-02' },
    { id: 'a', content: 'White', createdAt: '2026-09-01' },
    { id: 'b', content: 'Green', createdAt: '2026-09-02' },
    { id: 'c', content: 'Black', createdAt: '2026-09-03' },
  ]);
});
