/*
 * Runs the same searches through two implementations, filtering a full list of candidates and
 * asking an incremental index, and expects the same keys in the same order. The last test covers
 * what only the index does: reporting which candidates a change affects, including ones that
 * weren't changed themselves.
 */
import { describe, expect, test } from 'vitest';
import type { BoardItem } from '../card/boardItem';
import {
  buildReferenceCandidates,
  filterReferenceCandidates,
  listReferenceEntries,
} from './buildReferenceCandidates';
import { createReferenceSearchIndex } from './createReferenceSearchIndex';
import type { ReferenceTask } from './referenceTasks';
import { getReferenceKey } from './toReferenceCandidate';

const day = (date: number) => `2026-09-${String(date).padStart(2, '0')}T10:00:00Z`;

/**
 * The image data contains "teatime", but a search for tea must not find card 2. Its thought,
 * however, can be found.
 */
const CARDS: BoardItem[] = [
  { id: 1, type: 'text', content: 'Tea cups', createdAt: day(5), tab: 'Old' },
  {
    id: 2,
    type: 'image',
    content: 'data:image/png;base64,teatimeteatime',
    filename: 'pot.png',
    thoughts: [{ id: 'a', content: 'Brown Betty' }],
    createdAt: day(4),
  },
  { id: 3, type: 'text', content: 'Sugar', createdAt: day(4) },
];

/**
 * Task 16 matches "tea" and is the newest, yet it is cancelled and so appears in no result.
 */
const TASKS: ReferenceTask[] = [
  { id: 11, text: 'Buy [sugar](tavrin://board/3)', createdAt: day(4) },
  { id: 12, text: 'Party', subtasks: [{ id: 13, text: 'Green TEA' }], createdAt: day(1) },
  { id: 14, text: 'Drink tea', done: true, createdAt: day(2) },
  { id: 15, text: 'Sell tea', referenceArchived: true, createdAt: day(3), dueDate: '2026-12-24' },
  { id: 16, text: 'Tea for the cat', cancelledAt: day(9), createdAt: day(8) },
];

const ARCHIVED_TABS = { tabs: ['Old'] };

// Newer records come first, and on equal dates cards precede tasks. Without a query, the archived
// tab's card 1 and the done or archived tasks 14 and 15 are left out, but a search finds them. The
// label of a link is searched, its address isn't.
describe.each([
  ['', ['board:2', 'board:3', 'task:11', 'task:12']],
  [' TEA ', ['board:1', 'task:15', 'task:14', 'task:12']],
  ['betty', ['board:2']],
  ['buy sugar', ['task:11']],
  ['base64', []],
  ['tavrin', []],
  ['2026-12-24', ['task:15']],
  ['14', ['task:14']],
])('a search for "%s"', (query, keys) => {
  test('in a page without workers', () => {
    const all = buildReferenceCandidates(CARDS, TASKS, { archivedPartitions: ARCHIVED_TABS });
    expect(filterReferenceCandidates(all, query).map(getReferenceKey)).toEqual(keys);
  });

  test('in an index', () => {
    const index = createReferenceSearchIndex();
    const upserts = listReferenceEntries(CARDS, TASKS);
    const order = upserts.map(({ key }) => key);
    // The order of the lists counts, not the order in which the records arrive.
    index.update({ upserts: upserts.toReversed(), partitions: ARCHIVED_TABS, order });
    expect(index.search(query)).toEqual(keys);
    // The second argument excludes one key. If nothing was found, it is undefined and the result
    // stays empty.
    expect(index.search(query, keys[0])).toEqual(keys.slice(1));
  });
});

test('a candidate that no longer shares its title with another one is reported again', () => {
  const index = createReferenceSearchIndex();
  // The first two titles differ only in case and a space, so they count as equal.
  const tasks = ['Tea', ' tea', 'Rum'].map((text, id) => ({ id, text, createdAt: day(1) }));
  const marks = ({ changed }: ReturnType<typeof index.update>) =>
    changed.map(([key, { duplicateTitle, duplicateDate }]) => [key, duplicateTitle, duplicateDate]);

  expect(marks(index.update({ upserts: listReferenceEntries([], tasks) }))).toEqual([
    ['task:0', true, true],
    ['task:1', true, true],
    ['task:2', false, false],
  ]);
  // Task 1 is reported although only task 0 was removed, since its marks changed. 'Rum' isn't.
  expect(marks(index.update({ removed: ['task:0'] }))).toEqual([['task:1', false, false]]);
});
