import { expect, test } from 'vitest';
import { findChanges, type Notes, noteChanges, restoreChanges } from './listChanges';

const NOW = Date.now();

/** "1a 2b" holds the text a under the id 1 and b under 2, and "n" is the id of this millisecond. */
const readList = (text = '') =>
  text.split(' ').flatMap((entry) => {
    const [, id, text] = /^(\d+|n)(\D)$/.exec(entry) ?? [];
    return id ? { id: id === 'n' ? NOW : Number(id), text } : [];
  });
const writeList = (list: readonly unknown[]) =>
  (list as ReturnType<typeof readList>)
    .map(({ id, text }) => `${id >= NOW ? `n${id - NOW || ''}` : id}${text}`)
    .join(' ');

/** Each write leads from the list that its window knew to the one that it stored. */
test.each([
  ['two additions stay', ['1a > 1a 2b', '1a > 3c 1a'], '3c 1a 2b'],
  [
    'an edit, a removal and an addition',
    ['1a 2b > 1x 2b', '1a 2b > 1a', '1a 2b > 1a 2b 3c'],
    '1x 3c',
  ],
  ['the later of two edits', ['1a > 1x', '1a > 1y'], '1y'],
  ['a removal, and no edit of what is gone', ['1a 2b > 2b', '1a 2b > 1x 2b'], '2b'],
  ['what came back after its removal', ['1a 2b > 1a', '1a > 1a 2b', '1a 2b > 1x 2b'], '1x 2b'],
  ['a new order and an edit', ['1a 2b 3c > 3c 1a 2b', '1a 2b 3c > 1a 2x 3c'], '3c 1a 2x'],
  ['the place of what came after a new order', ['1a 2b > 2b 1a', '2b 1a > 2b 1a 3c'], '2b 1a 3c'],
  ['two records of one millisecond', ['1t > na 1t', '1t > nb 1t'], 'n1000b na 1t'],
  [
    'what windows do next with such records',
    ['1t > na 1t', '1t > nb 1t', '1t > nc 1t', 'nb 1t > nx 1t', 'nc 1t > 1t'],
    'n1000x na 1t',
  ],
  ['what came with one that is gone again', ['1t > na 1t', '1t > nb 1t', 'nb 1t > 1t'], 'na 1t'],
  [
    'what is left of an id that a damaged list held twice',
    ['1a 1b 2c > 1b 2c', '1b 2c > 1b 2x'],
    '1b 2x',
  ],
])('keeps %s', (_what, writes, expected) => {
  const texts = writes.map((write) => write.split(' > '));
  const news = texts.map(([from, to], index) => ({
    changes: findChanges(readList(from), readList(to), NOW),
    at: `${NOW}.000 ${index}`,
    // Who starts from what another write has stored goes on in its window.
    window: texts.findIndex(([, stored], place) => stored === from || place === index),
  }));
  // Only the news of one window come in their order.
  for (const order of [news, news.toSorted((one, other) => other.window - one.window)]) {
    const notes: Notes = new Map();
    for (const { changes, at } of order) noteChanges(notes, changes, at, 0);
    // Whichever text stayed in storage, the others' changes come back, and only once.
    for (const [, stored] of texts) {
      const restored = restoreChanges(readList(stored), notes);
      expect(writeList(restored)).toBe(expected);
      expect(restoreChanges(restored, notes)).toBe(restored);
    }
  }
});
