/*
 * Checks how recorded board changes are applied to a board that may have moved on since. The first
 * tests diff two states of the cards backwards, as an undo does, and apply the result to a third
 * state; what was changed again in between must survive. The last test does the same for the names
 * of the tab lists, where the cards in use also decide whether a name may go or come.
 */
import { expect, test } from 'vitest';
import type { BoardItem, BoardThought } from '../../records/card/boardItem';
import {
  applyBoardDiff,
  applyTabListChange,
  diffBoardItems,
  type TabListChanges,
} from './boardDiff';

/**
 * Passed in as the current time, so that stamped cards can be compared exactly.
 */
const NOW = '2026-09-18T08:24:00.000Z';
const TABS = 'nefo-pasteboard-tabs';
const ARCHIVED = 'nefo-pasteboard-archived-tabs';

/**
 * The spread is shallow: a row that gives `metadata` replaces all of it, and so has to repeat the
 * icon to keep it.
 */
const card = (fields: Partial<BoardItem> = {}): BoardItem => ({
  id: 1,
  type: 'text',
  content: 'Tea',
  metadata: { title: 'Shop', icon: 'cup' },
  ...fields,
});
/**
 * The stamp follows the content, so two versions of a thought differ in `updatedAt` too, which the
 * diff has to skip.
 */
const thought = (content: string, id = 'a'): BoardThought => ({ id, content, updatedAt: content });

// Each row holds the cards before the change, after it, as they are now, and as expected after the
// undo. With thoughts a, b before and b, c after, the backward diff removes c and inserts a at
// index 0, which gives a, b. A card that is brought back is added at the end, so the last row
// expects 3 before 1.
test.each<[string, BoardItem[], BoardItem[], BoardItem[], BoardItem[]]>([
  [
    'takes back a text and leaves the title that another window gave',
    [card()],
    [card({ content: 'Coffee' })],
    [card({ content: 'Coffee', metadata: { title: 'New', icon: 'cup' } })],
    [card({ metadata: { title: 'New', icon: 'cup' } })],
  ],
  [
    'leaves a text that was changed again',
    [card()],
    [card({ content: 'Coffee' })],
    [card({ content: 'Cocoa' })],
    [card({ content: 'Cocoa' })],
  ],
  [
    'removes a field that was added',
    [card()],
    [card({ sourceUrl: 'https://a.test' })],
    [card({ sourceUrl: 'https://a.test', pinned: true })],
    [card({ pinned: true })],
  ],
  [
    'takes back one thought among others',
    [card({ thoughts: [thought('Black')] })],
    [card({ thoughts: [thought('Green')] })],
    [card({ thoughts: [thought('Green'), thought('Here since', 'b')] })],
    [card({ thoughts: [thought('Black'), thought('Here since', 'b')] })],
  ],
  [
    'puts a deleted thought back into its place, and takes a new one away',
    [card({ thoughts: [thought('Black'), thought('Green', 'b')] })],
    [card({ thoughts: [thought('Green', 'b'), thought('New', 'c')] })],
    [card({ thoughts: [thought('Green', 'b'), thought('New', 'c')] })],
    [card({ thoughts: [thought('Black'), thought('Green', 'b')] })],
  ],
  [
    'leaves a new thought that was changed since',
    [card({ thoughts: [] })],
    [card({ thoughts: [thought('New')] })],
    [card({ thoughts: [thought('Newer')] })],
    [card({ thoughts: [thought('Newer')] })],
  ],
  [
    'leaves a card in the tab that it was moved to meanwhile',
    [card({ tab: 'Old' }), card({ id: 2, partition: 'Old' })],
    [card({ partition: 'New' }), card({ id: 2, partition: 'New' })],
    [card({ partition: 'New' }), card({ id: 2, partition: 'Third' })],
    [card({ partition: 'Old' }), card({ id: 2, partition: 'Third' })],
  ],
  [
    'brings a deleted card back, and takes away a new one that nobody changed',
    [card({ id: 1 })],
    [card({ id: 2 }), card({ id: 3 })],
    [card({ id: 2, updatedAt: 'later' }), card({ id: 3, pinned: true })],
    [card({ id: 3, pinned: true }), card({ id: 1 })],
  ],
])('%s', (_rule, before, after, now, expected) => {
  // `after` comes first because the diff has to lead back to `before`.
  const applied = applyBoardDiff(now, diffBoardItems(after, before), NOW);
  // Applying a change stamps the cards and thoughts it touches with `NOW`, while the expected ones
  // carry other stamps or none. Both sides are therefore reduced to what the rows are about, with
  // the order kept.
  const unstamped = (items: BoardItem[]) =>
    items.map(({ updatedAt: _card, thoughts, ...item }) => ({
      ...item,
      thoughts: thoughts?.map(({ id, content }) => [id, content]),
    }));
  expect(unstamped(applied)).toEqual(unstamped(expected));
});

test('a change stamps only what it touches', () => {
  const others = [card({ id: 2 }), card({ id: 3, thoughts: [thought('Black')] })];
  // The others are the same objects on both sides, so the diff holds a single field: `pinned`,
  // from true to no value.
  const diff = diffBoardItems([card({ pinned: true }), ...others], [card(), ...others]);
  const applied = applyBoardDiff([card({ pinned: true }), ...others], diff, NOW);
  expect(applied[0]).toEqual(card({ updatedAt: NOW }));
  expect(applied.slice(1)).toEqual(others);
  // Equality would also hold for a copy. An untouched card has to stay the same object.
  expect(applied[1]).toBe(others[0]);
});

/**
 * Holds the undo of archiving, not the archiving itself: 'Home' leaves the archived names and
 * returns to the tabs at place 0.
 */
const archiving: TabListChanges = {
  [TABS]: { before: ['Work'], after: ['Home', 'Work'] },
  [ARCHIVED]: { before: ['Home'], after: [] },
};

// Each row gives the list to change, its stored names, the changes, the cards and the expected
// names. In the first, 'Home' is inserted at index 0 of 'Work', 'New', and 'New', which the change
// doesn't know, stays. In the last, 'Home' is first added to the archived names and then filtered
// out, because a card that isn't archived lies in it.
test.each<[string, typeof TABS | typeof ARCHIVED, string[], TabListChanges, BoardItem[], string[]]>(
  [
    ['comes back to its place', TABS, ['Work', 'New'], archiving, [], ['Home', 'Work', 'New']],
    ['leaves the archive', ARCHIVED, ['Home', 'Old'], archiving, [], ['Old']],
    [
      'stays when other cards use it by now',
      TABS,
      ['New', 'Work'],
      { [TABS]: { before: ['New'], after: [] } },
      [card({ partition: 'New' })],
      ['New', 'Work'],
    ],
    [
      'is not archived again while it has cards in use',
      ARCHIVED,
      [],
      { [ARCHIVED]: { before: [], after: ['Home'] } },
      [card({ partition: 'Home' })],
      [],
    ],
  ],
)('a tab %s', (_rule, key, names, changes, items, expected) => {
  expect(applyTabListChange(names, key, changes, items)).toEqual(expected);
});
