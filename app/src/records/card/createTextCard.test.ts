/*
 * Checks that pasted text becomes a complete card with tidy content, or no card at all.
 */
import { expect, test } from 'vitest';
import { createTextCard } from './createTextCard';

// The strict comparison proves that `metadata`, which was not given, is absent rather than
// undefined. The id 0 is valid.
test('a text becomes a card with Markdown lists and without empty fields', () => {
  expect(createTextCard(' Tea\n• green ', { id: 0, now: 'now', partition: 'Cups' })).toStrictEqual({
    id: 0,
    type: 'text',
    content: 'Tea\n- green',
    createdAt: 'now',
    updatedAt: 'now',
    pinned: false,
    partition: 'Cups',
  });
});

// Only the indentation shared by the lines goes: `b()` keeps one of its two tabs. The wide spaces
// that open Chinese paragraphs stay.
test.each([
  ['a list', '\n\t• Tea\n\t\t• green\n\t• Cups\n', '- Tea\n  - green\n- Cups'],
  ['code', '\n\tif (a)\n\t\tb()\n\tc()', 'if (a)\n\tb()\nc()'],
  [
    'a Chinese story',
    '\n　　从前有座山。\n　　山里有座庙。\n',
    '　　从前有座山。\n　　山里有座庙。',
  ],
])('%s that was copied from an inner level keeps its levels', (_what, text, content) => {
  expect(createTextCard(text, { id: 0 })?.content).toBe(content);
});

test.each([
  [' \n', 1],
  [42, 1],
  ['Tea', ''],
])('%j with the id %j does not become a card', (text, id) => {
  expect(createTextCard(text, { id })).toBeNull();
});
