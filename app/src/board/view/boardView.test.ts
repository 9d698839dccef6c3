/*
 * Checks the plain functions behind the board's view with tables of cases: which cards are
 * selected, how they are sorted and shuffled, what counts as a checklist, how many columns fit and
 * which tab names survive. The cards come from small builders, and most results are compared as
 * lists of ids, so that a failure names the cards concerned.
 */
import { expect, test } from 'vitest';
import type { BoardItem } from '../../records/card/boardItem';
import { ALL_TAB_ID } from '../../records/card/boardTabs';
import { hasTaskListMarkdown } from './boardViewEntry';
import { getBoardColumnCount } from './getBoardColumnCount';
import { arraysEqual, normalizeBoardTabs } from './normalizeBoardTabs';
import {
  type BoardView,
  comparePinnedFirst,
  seededRandom,
  selectBoardItems,
  shuffleBoardItems,
} from './selectBoardItems';

/**
 * Has to equal the id that selectBoardItems compares with. Any other text would be taken for the
 * name of an ordinary tab.
 */
const ARCHIVE = '__tavrin_archived_items__';
/**
 * The content repeats the id unless a case overrides it. Without a createdAt, the id also decides
 * the sort time: '6' gives 6, and 'plain' gives 0.
 */
const card = (id: string, fields: Partial<BoardItem> = {}): BoardItem => ({
  id,
  type: 'text',
  content: id,
  ...fields,
});
const thought = (content: string, src?: string) => ({
  thoughts: [{ id: 't', content, images: src === undefined ? [] : [{ src }] }],
});

/**
 * Covers both ways into the archive: 'old' gets there through its tab, which the view lists as
 * archived, and the 'gone' cards through their own date.
 */
const CARDS = [
  card('plain'),
  card('home', { partition: 'Home' }),
  card('old', { tab: 'Old' }),
  card('gone', { archivedAt: '2026-01-02' }),
  card('gone home', { partition: 'Home', archivedAt: '2026-01-02' }),
];

/**
 * Each card sits at a border between kinds. 'link' is an address once trimmed, 'colon' has no
 * address form and 'sentence' contains spaces, so the last two remain texts. 'video' and 'music'
 * count as texts and as their own kind. The filename of 'titled' must not be found, because a text
 * card is searched by its metadata title.
 */
const KINDS = [
  card('link', { content: ' https://a.example/p ' }),
  card('colon', { content: 'TODO: call mum' }),
  card('sentence', { content: 'see https://a.example/p' }),
  card('mail', { content: 'mailto:mum@a.example' }),
  card('video', { content: 'Look: https://youtu.be/dQw4w9WgXcQ' }),
  card('music', { content: 'music.163.com/song?id=5' }),
  card('image', { type: 'image', content: 'data:', filename: 'Cat.png' }),
  card('pinned image', { content: 'x', ...thought('', 'data:') }),
  card('no image', { content: 'x', ...thought('The CAT', '') }),
  card('list', { content: 'x', ...thought('- [X] milk') }),
  card('titled', { content: 'x', filename: 'Cat', metadata: { title: 'Dogs' } }),
];

/**
 * Each text is searched twice, as written and with its marks hidden, so both '**white**' and
 * 'white paint from anna' find the first card.
 */
const MARKED = [
  card('marked', { content: 'Buy **white** paint from [Anna](https://a.example)' }),
  card('other', { content: 'White' }),
];

test.each<[string, readonly BoardItem[], Partial<BoardView>, string[]]>([
  ['all but the archive', CARDS, {}, ['plain', 'home']],
  ['a tab', CARDS, { activeTab: 'Home' }, ['home']],
  ['the archive', CARDS, { activeTab: ARCHIVE }, ['old', 'gone', 'gone home']],
  ['a former tab', CARDS, { activeTab: ARCHIVE, archivedPartition: 'Home' }, ['gone home']],
  ['archived without a tab', CARDS, { activeTab: ARCHIVE, archivedPartition: '' }, ['gone']],
  [
    'texts',
    KINDS,
    { filterMode: 'text' },
    ['colon', 'sentence', 'video', 'music', 'pinned image', 'no image', 'list', 'titled'],
  ],
  ['images', KINDS, { filterMode: 'image' }, ['image', 'pinned image']],
  ['videos', KINDS, { filterMode: 'video' }, ['video']],
  ['music', KINDS, { filterMode: 'music' }, ['music']],
  ['checklists', KINDS, { filterMode: 'checklist' }, ['list']],
  ['a name of an image, but of no text', KINDS, { searchQuery: 'cAt' }, ['image', 'no image']],
  ['a title', KINDS, { searchQuery: 'dog' }, ['titled']],
  ['words between marks', MARKED, { searchQuery: 'white paint from anna' }, ['marked']],
  ['marks', MARKED, { searchQuery: '**white**' }, ['marked']],
  ['a blank search', CARDS, { searchQuery: ' ' }, ['plain', 'home']],
])('the board shows %s', (_case, items, choice, shown) => {
  // Without chosenSince, the limit is infinite and no card counts as added later. The empty
  // writtenIds also stands in for touchedIds, so no card escapes the filters.
  const view: BoardView = {
    archivedTabs: ['Old'],
    activeTab: ALL_TAB_ID,
    allTabId: ALL_TAB_ID,
    archivedPartition: null,
    filterMode: 'all',
    searchQuery: '',
    writtenIds: new Set(),
    ...choice,
  };
  // Selecting keeps the order of the input, so the expected ids follow the order of the table.
  expect(selectBoardItems(items, view).map(({ id }) => id)).toEqual(shown);
});

test('pinned cards come first, then the newest, then as they were', () => {
  // 'a' and 'c' share a date and keep their order because the sort is stable. Without a usable
  // date the id is the time: 6, 5, and 0 for 'd', which is not a number. `pinned: false` ranks
  // like a missing value.
  const cards = [
    card('5'),
    card('a', { createdAt: '2026-01-02' }),
    card('b', { createdAt: Date.parse('2026-01-03') }),
    card('c', { createdAt: '2026-01-02' }),
    card('d', { createdAt: 'no date' }),
    card('6', { pinned: false }),
    card('pinned', { createdAt: '2020-01-01', pinned: true }),
  ];
  const order = cards.toSorted(comparePinnedFirst).map(({ id }) => id);
  expect(order).toEqual(['pinned', 'b', 'a', 'c', '6', '5', 'd']);
});

test('a seed always gives the same order, and another seed another one', () => {
  // Mixes ids that are numbers, or read as such, with others that have to be hashed first.
  const ids = ['a', 'b', '🐈', 7, '8', 9, 10, 11];
  const cards = ids.map((id) => ({ ...card('x'), id }));
  const order = (seed: number) => shuffleBoardItems(cards, seed).map(({ id }) => id);
  expect(order(0.3)).toEqual(order(0.3));
  expect(order(0.3)).not.toEqual(order(0.4));
  for (const id of ids) {
    expect(seededRandom(id, 0.3)).toBeGreaterThanOrEqual(0);
    // 1 itself is excluded, since the function returns a number minus its floor.
    expect(seededRandom(id, 0.3)).toBeLessThan(1);
  }
  // An id may be stored as a number or as text. Both forms must give a card the same place.
  expect(seededRandom('8', 0.3)).toBe(seededRandom(8, 0.3));
});

// A box needs exactly one sign between its brackets, and a blank or the end of the line after it,
// which rules out '- [x](…)'. Fenced code is removed before the search, so in the case with '~~~'
// the list after the fence is what counts.
test.each([
  ['text\n- [ ] milk', true],
  ['2) [x]', true],
  ['> > * [X]\tmilk', true],
  ['- [] milk', false],
  ['- [x](https://a.example)', false],
  ['```\n- [ ] milk\n```', false],
  ['~~~\n- [ ] milk\n~~~\n+ [ ] bread', true],
  [undefined, false],
])('%j holds a checklist: %j', (text, holds) => {
  expect(hasTaskListMarkdown(text)).toBe(holds);
});

// (448 - 48) / 200 is exactly 2, and one pixel less gives 1. At 1200 pixels 5 would fit, but 2 is
// the most outside the large view. There, touch changes nothing: 768 gives 3. Widths of 0 and NaN
// are replaced by 1000.
test.each([
  [447, false, false, 1],
  [448, false, false, 2],
  [1200, false, false, 2],
  [1200, false, true, 1],
  [767, true, false, 1],
  [768, true, true, 3],
  [1000, true, false, 4],
  [0, true, false, 4],
  [Number.NaN, false, false, 2],
])('%s px (large view: %s, touch: %s) hold %s columns', (width, fullscreen, touch, columns) => {
  expect(getBoardColumnCount(width, fullscreen, touch)).toBe(columns);
});

// Names are trimmed and made unique before strays are counted, and removal starts at three unused
// ones. In the first case these are 'title', 'URL' and '2026', while 5 is dropped because it is
// not a string. A list made up of strays alone is kept whole.
test.each([
  ['loses strays', ['title', 'Work', ' URL', '2026', 'Work ', 5], [], [], ['Work']],
  ['keeps strays in use', ['title', 'Work', 'url', 'x', '👩‍💻'], [], ['url '], ['Work', 'url']],
  ['keeps two strays', ['title', 'Work', 'url'], [], [], ['title', 'Work', 'url']],
  ['keeps nothing but strays', ['title', 'url', 'x', 'new'], [], [], ['title', 'url', 'x', 'new']],
  ['loses archived tabs', ['Work', 'Home'], ['Home '], [], ['Work']],
])('a list of tabs %s', (_case, user, archived, used, left) => {
  expect(normalizeBoardTabs(user, archived, used).userTabs).toEqual(left);
});

// The last case needs the comparison of lengths, since each entry on the left has its match.
test.each([
  [['a', 'b'], ['a', 'b'], true],
  [['a', 'b'], ['b', 'a'], false],
  [['a'], ['a', 'b'], false],
])('%j equals %j: %j', (left, right, equal) => {
  expect(arraysEqual(left, right)).toBe(equal);
});
