/*
 * Plays several windows that change one list or record at once, and checks that all of them end up
 * with the same value. A case gives its writes as pairs: what a window started from and what it
 * stored. restoreAfter turns the pairs into changes, notes them under rising stamps, and restores
 * every stored value from those notes. The test with several orders takes the same path by itself,
 * because it needs orders of its own.
 */
import { expect, test } from 'vitest';
import { findChanges, type Notes, noteChanges, restoreChanges } from './storedChanges';

/**
 * Serves for ids, stamps and the clock alike, so a record with the id n counts as new and may get
 * a twin. Ids such as 1 or 2 are far too old for that.
 */
const NOW = Date.now();

/** "1a 2b" holds the text a under the id 1 and b under 2, and "n" is the id of this millisecond. */
const readList = (text = '') =>
  text.split(' ').flatMap((entry) => {
    // An entry is an id and a single character that is no digit. An empty text matches nothing and
    // gives an empty list.
    const [, id, text] = /^(\d+|n)(\D)$/.exec(entry) ?? [];
    return id ? { id: id === 'n' ? NOW : Number(id), text } : [];
  });
/**
 * The way back to the short form. An id after NOW shows its distance: a twin moved on by 1000 ms
 * reads n1000b, while the first one stays na.
 */
const writeList = (list: readonly unknown[]) =>
  (list as ReturnType<typeof readList>)
    .map(({ id, text }) => `${id >= NOW ? `n${id - NOW || ''}` : id}${text}`)
    .join(' ');

/** Each write leads from the list that its window knew to the one that it stored. */
test.each([
  ['two additions', ['1a > 1a 2b', '1a > 3c 1a'], '3c 1a 2b'],
  [
    'an edit, a removal and an addition',
    ['1a 2b > 1x 2b', '1a 2b > 1a', '1a 2b > 1a 2b 3c'],
    '1x 3c',
  ],
  ['the words of two edits', ['1a > 1x', '1a > 1y'], '1x y'],
  ['a removal, and no edit of what is gone', ['1a 2b > 2b', '1a 2b > 1x 2b'], '2b'],
  ['what came back after its removal', ['1a 2b > 1a', '1a > 1a 2b', '1a 2b > 1x 2b'], '1x 2b'],
  ['a new order and an edit', ['1a 2b 3c > 3c 1a 2b', '1a 2b 3c > 1a 2x 3c'], '3c 1a 2x'],
  ['the place of what came after a new order', ['1a 2b > 2b 1a', '2b 1a > 2b 1a 3c'], '2b 1a 3c'],
  ['two records of one millisecond', ['1t > na 1t', '1t > nb 1t'], 'n1000b na 1t'],
  [
    'later changes to such records',
    ['1t > na 1t', '1t > nb 1t', '1t > nc 1t', 'nb 1t > nx 1t', 'nc 1t > 1t'],
    'n1000x na 1t',
  ],
  [
    'a record whose twin of the same millisecond is gone again',
    ['1t > na 1t', '1t > nb 1t', 'nb 1t > 1t'],
    'na 1t',
  ],
  [
    'what is left of an id that a damaged list held twice',
    ['1a 1b 2c > 1b 2c', '1b 2c > 1b 2x'],
    '1b 2x',
  ],
  ['several additions in their order', ['1a > 1a 2b 3c 4d', '1a > 1x'], '1x 2b 3c 4d'],
])('keeps %s', (_what, writes, expected) => {
  // '1a > 1a 2b' becomes the list with 1 alone, followed by the list with 1 and 2.
  const lists = writes.map((write) => write.split(' > ').map(readList) as [object, object]);
  for (const restored of restoreAfter(lists))
    expect(writeList(restored as object[])).toBe(expected);
});

/**
 * Only text and note are merged word by word. The due date is replaced as a whole, so there the
 * later stamp wins.
 */
const task = { id: 1, text: 'Tea', due: '2026-09-18', steps: [{ id: 2, text: 'Boil' }] };

test.each<[string, object, object[], object]>([
  [
    'a tick, a new text and a removed date',
    [task],
    [[{ ...task, done: true }], [{ ...task, text: 'Milk' }], [{ ...task, due: undefined }]],
    [{ id: 1, text: 'Milk', steps: task.steps, done: true }],
  ],
  [
    'steps that two windows add to one task',
    [task],
    [
      [{ ...task, steps: [{ id: 3 }, ...task.steps] }],
      [{ ...task, steps: [...task.steps, { id: 4 }] }],
    ],
    [{ ...task, steps: [{ id: 3 }, ...task.steps, { id: 4 }] }],
  ],
  [
    'the first steps of a task',
    [{ id: 1 }],
    [[{ id: 1, steps: [{ id: 3 }] }], [{ id: 1, steps: [{ id: 4 }] }]],
    [{ id: 1, steps: expect.toSatisfy((steps) => steps.length === 2) }],
  ],
  [
    'members of a record',
    { a: [1, 1], b: 2 },
    [
      { a: [1, 2], b: 2 },
      { a: [1, 1], b: null },
    ],
    { a: [1, 2], b: null },
  ],
  [
    'first notes and the later of two dates',
    [task],
    [[{ ...task, note: 'Mina', due: '2026-09-19' }], [{ ...task, note: 'Ada', due: '2026-09-20' }]],
    [{ ...task, note: 'Mina Ada', due: '2026-09-20' }],
  ],
])('merges %s', (_what, before, writes, expected) => {
  // All writes start from the same value, as if no window had heard of another yet.
  const merged = restoreAfter(writes.map((after) => [before, after]));
  for (const restored of merged) expect(restored).toEqual(expected);
});

// The steps here have no id and are known by their text. The undo therefore notes the removal of
// Tea itself as well as that of the list, and when Milk brings the list back, Tea stays away.
test('the first step of a task stays away after an undo, also when another one is added', () => {
  const [none, tea, milk] = [
    [{ id: 1 }],
    [{ id: 1, steps: ['Tea'] }],
    [{ id: 1, steps: ['Milk'] }],
  ];
  const writes: [object, object][] = [
    [none, tea],
    [tea, none],
    [none, milk],
  ];
  for (const restored of restoreAfter(writes)) expect(restored).toEqual(milk);
});

// The numbers are places in the list of texts: 0 leads from the first text to the second. In the
// order 0, 2, 1 the last write is heard before the one it builds on.
test.each([[[0, 2, 1]], [[2, 1, 0]]])(
  'a text to which several windows add in turn is whole, also if their news come in the order %j',
  (order) => {
    const lists = ['Tea', 'Green tea', 'Green tea now', 'Hot green tea now'].map((text) => [
      { id: 1, text },
    ]);
    const notes: Notes = new Map();
    for (const place of order) {
      const [from = [], to = []] = lists.slice(place);
      // The stamp follows the place, not the arrival. Once all three are noted, sorting by stamp
      // makes each write start from the text before it, so nothing is left to merge.
      noteChanges(notes, findChanges(from, to, NOW), `${NOW}.${place}`);
    }
    const last = lists.at(-1) ?? [];
    // The stored text is already the newest, so the same object must come back, not an equal copy.
    expect(restoreChanges(last, notes)).toBe(last);
  },
);

/** The list as each window restores it, whichever text stays in storage and in whatever order the news come. */
function restoreAfter(writes: [from: object, to: object][]): object[] {
  // Stamps are compared as text, so the index at their end keeps its order only for up to ten
  // writes. The number at their start tells which ids were new at that time.
  const news = writes.map(([from, to], index) => ({
    changes: findChanges(from, to, NOW),
    at: `${NOW}.000 ${index}`,
    // A write that starts from the text of an earlier one comes from the same window.
    window: writes.findIndex(([, stored], place) => isSame(stored, from) || place === index),
  }));
  // Only news of the same window arrive in order.
  return [news, news.toSorted((one, other) => other.window - one.window)].flatMap((order) => {
    // Each order starts with empty notes, or else the second would profit from what the first has
    // heard.
    const notes: Notes = new Map();
    for (const { changes, at } of order) noteChanges(notes, changes, at);
    // Any window's text may be the one left in storage, so each must lead to the full result.
    return writes.map(([, stored]) => {
      const restored = restoreChanges(stored, notes);
      // A restored value lacks nothing. A second pass that built a new object would look like
      // another change.
      expect(restoreChanges(restored, notes)).toBe(restored);
      return restored;
    });
  });
}

/**
 * Compares by text, because readList builds new objects for every list.
 */
const isSame = (one: object, other: object) => JSON.stringify(one) === JSON.stringify(other);
