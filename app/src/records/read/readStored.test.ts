/*
 * Feeds damaged values through `readStored` by key and compares what the app would get, from whole
 * lists down to single fields, ids and clocks. The last test follows a list further: it is read,
 * changed and turned back into text, to show that damaged entries survive in storage. That relies
 * on the list functions remembering originals by object identity, so a changed list has to be
 * passed through `keepUnreadable`.
 */
import { expect, test } from 'vitest';
import { stringifyList } from '../stringifyList';
import { keepUnreadable } from './readList';
import { readStored } from './readStored';

const tea = { id: 1, text: 'Tea' };
const card = { id: 1, type: 'text', content: 'Tea' };
/**
 * A sound clock. The cases below spread it and damage one part, which shows that a bad revision
 * costs the whole clock, but a bad field only its own entry.
 */
const clocks = { version: 1, revision: 5, fields: { content: { at: 5, seq: 5 } }, thoughts: {} };
/**
 * What the layout reader makes of `{ id: 'timer', order: 'x' }`: the missing sizes and visibility
 * are filled in, and the invalid order becomes 0.
 */
const timer = { id: 'timer', colSpan: 2, rowSpan: 9, order: 0, zenVisible: true };
/**
 * 9000 tasks, each the only step of the one around it. As text that is 9000 × 35 = 315,000
 * characters.
 */
const deep = JSON.parse('{"id":1,"text":"Tea","subtasks":['.repeat(9e3) + ']}'.repeat(9e3));

// Each row has a name, a key, the stored value and the expected result. Ids are compared as text,
// so 1 and '1' collide, and a taken number grows by 0.001: the third task with id 1 gets about
// 1.002, hence `closeTo`. A text id that is no number gets '-2' instead. Steps are counted apart
// from the tasks, so a step may keep id 1. A record without an id is named after its text, such as
// 'unnamed-A'.
test.each<[string, string, unknown, unknown]>([
  ['a value that is not a list', 'nefo-tasks', {}, []],
  ['a single task instead of a list', 'nefo-tasks', tea, [tea]],
  ['entries that are not tasks', 'nefo-tasks', [null, 7, 'Tea', {}, [tea], tea], [tea]],
  [
    'an object instead of a text',
    'nefo-tasks',
    [{ id: 1, text: { a: 1 } }],
    [{ id: 1, text: '{"a":1}' }],
  ],
  [
    'no text',
    'nefo-tasks',
    [{ id: 1, text: null }, { text: 'A' }],
    [
      { id: 1, text: '' },
      { id: 'unnamed-A', text: 'A' },
    ],
  ],
  [
    'a text instead of a checkmark',
    'nefo-tasks',
    [{ ...tea, done: 'true' }],
    [{ ...tea, done: true }],
  ],
  ['an invalid colour', 'nefo-tasks', [{ ...tea, colorClass: 7, rotation: 1e300 }], [tea]],
  ['invalid steps', 'nefo-tasks', [{ ...tea, subtasks: false }], [tea]],
  [
    'steps that are mere texts',
    'nefo-archived-tasks',
    [{ ...tea, subtasks: ['A', null, '', { ...tea, subtasks: 'B' }, 4, 'A'] }],
    [
      {
        ...tea,
        subtasks: [
          { id: 'unnamed-A', text: 'A' },
          { ...tea, subtasks: [{ id: 'unnamed-B', text: 'B' }] },
          { id: 'unnamed-4', text: '4' },
          { id: 'unnamed-A-2', text: 'A' },
        ],
      },
    ],
  ],
  [
    'tasks and steps with one id',
    'nefo-tasks',
    [tea, { ...tea, subtasks: [tea, tea] }, tea, { id: 'a', text: '' }, { id: 'a', text: '' }],
    [
      tea,
      { ...tea, id: 1.001, subtasks: [tea, { ...tea, id: 1.001 }] },
      { ...tea, id: expect.closeTo(1.002) },
      { id: 'a', text: '' },
      { id: 'a-2', text: '' },
    ],
  ],
  [
    'a card of an unknown type',
    'nefo-pasteboard',
    [
      { ...card, type: 4, thoughts: [null] },
      { ...card, id: 2, type: 'link' },
    ],
    [
      { ...card, thoughts: [] },
      { ...card, id: 2 },
    ],
  ],
  [
    'cards with one id',
    'nefo-pasteboard',
    [card, { ...card, id: '1' }],
    [card, { ...card, id: 1.001 }],
  ],
  [
    'thoughts without names',
    'nefo-pasteboard',
    [{ ...card, thoughts: [{ content: 'A' }, { id: 5, content: 'B' }] }],
    [
      {
        ...card,
        thoughts: [
          { id: 'unnamed-A', content: 'A' },
          { id: '5', content: 'B' },
        ],
      },
    ],
  ],
  [
    'thoughts with one name',
    'nefo-pasteboard',
    [{ ...card, thoughts: ['A', 'A', { id: '5', content: 'B' }, { id: 5, content: 'C' }] }],
    [
      {
        ...card,
        thoughts: [
          { id: 'unnamed-A', content: 'A' },
          { id: 'unnamed-A-2', content: 'A' },
          { id: '5', content: 'B' },
          { id: '5.001', content: 'C' },
        ],
      },
    ],
  ],
  [
    'thoughts that are mere texts',
    'nefo-pasteboard',
    [
      { ...card, thoughts: ['A', { id: 'b', content: 'B' }] },
      { ...card, id: 2, thoughts: 'C' },
    ],
    [
      {
        ...card,
        thoughts: [
          { id: 'unnamed-A', content: 'A' },
          { id: 'b', content: 'B' },
        ],
      },
      { ...card, id: 2, thoughts: [{ id: 'unnamed-C', content: 'C' }] },
    ],
  ],
  [
    'an impossible revision',
    'nefo-pasteboard',
    [{ ...card, _boardSync: { ...clocks, revision: 1e300 } }],
    [card],
  ],
  [
    'a damaged clock',
    'nefo-pasteboard',
    [{ ...card, _boardSync: { ...clocks, fields: { ...clocks.fields, title: { at: 'x' } } } }],
    [{ ...card, _boardSync: clocks }],
  ],
  [
    'damaged trash',
    'nefo-trash-bin',
    [null, 'Tea', { content: card, sourceKey: 7 }, { content: 7, sourceKey: 'nefo-pasteboard' }],
    [{ content: card }, { sourceKey: 'nefo-pasteboard' }],
  ],
  ['trash that is not a list', 'nefo-trash-bin', 'Tea', []],
  [
    'damaged deletions',
    'nefo-deleted-ids',
    { 'nefo-tasks': { 1: '2026-09-18', 2: null }, 'nefo-pasteboard': [1] },
    { 'nefo-tasks': { 1: '2026-09-18' } },
  ],
  [
    'damaged tabs',
    'nefo-pasteboard-tabs',
    {
      tabs: ['Home', 7, {}],
      updatedAt: 1e300,
      _members: { Home: clocks.fields.content, Tea: null },
    },
    { tabs: ['Home'], _members: { Home: clocks.fields.content } },
  ],
  [
    'entries that are not texts',
    'nefo-recent-archive-searches',
    ['Tea', 7, null, ['Tea']],
    ['Tea'],
  ],
  [
    'a damaged saved layout',
    'nefo-saved-layouts',
    [7, { name: 'Mine', description: {}, layout: [{ id: 'timer', order: 'x' }], timestamp: 1e300 }],
    [{ id: 'Mine', name: 'Mine', timestamp: 0, layout: [timer] }],
  ],
  [
    'an invalid shortcut',
    'nefo-shortcuts-v4',
    { a: { code: null, label: 'None' }, b: { code: 7, label: 'B' }, c: { code: 'KeyC' }, d: null },
    { a: { code: null, label: 'None' } },
  ],
  ['a setting of another type', 'nefo-muted', 'yes', false],
])('repairs or skips %s', (_case, key, stored, read) => {
  // The fallback false is expected only in the last row, whose key has no reader and whose stored
  // text isn't a boolean. In the other rows the result must come from the reader itself.
  expect(readStored<unknown>(key, stored, false)).toEqual(read);
});

test('a deeply nested list can still be read', () => {
  // Reading must not exhaust the call stack, which would throw here.
  const [task] = readStored<{ subtasks: object[] }[]>('nefo-tasks', [deep], []);
  // The limit is far below the 315,000 characters of the input, so only a small part of the
  // nesting can remain.
  expect(JSON.stringify(task).length).toBeLessThan(9e3);
});

test('an unreadable record stays stored until the user changes it', () => {
  const strange = { id: 2, text: { a: 1 } };
  // Covers the four fates of an entry: null is empty and gets lost, 'junk' is set aside as
  // unreadable, `strange` is repaired in a copy, and `tea` is used as it is.
  const stored = [null, 'junk', strange, tea];
  const read = readStored<readonly { id: number }[]>('nefo-tasks', stored, []);
  // The spread makes a new array that knows nothing of 'junk', so `keepUnreadable` has to hand it
  // over from the former list.
  const next = keepUnreadable(read, [...read, { id: 3, text: 'New' }]);
  // The repaired copy is still the same object, so its stored original is written. 'junk' moves
  // behind the records.
  expect(JSON.parse(stringifyList(next))).toEqual([strange, tea, { id: 3, text: 'New' }, 'junk']);
  // Spreading the task creates an object without a remembered original, so the user's text
  // replaces the damaged record.
  const renamed = keepUnreadable(
    next,
    next.map((task) => (task.id === 2 ? { ...task, text: 'A' } : task)),
  );
  expect(JSON.parse(stringifyList(renamed))[0]).toEqual({ id: 2, text: 'A' });
});
