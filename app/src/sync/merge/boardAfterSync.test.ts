/*
 * Checks which deleted cards a sync leaves in the trash, and from where a link's missing title is
 * restored. Both tests build their cards with one factory, so that only the fields passed in
 * differ. The second runs the same call for five combinations of merged card, local card and
 * cache.
 */
import { expect, test } from 'vitest';
import type { BoardItem } from '../../records/card/boardItem';
import { BOARD_KEY, BOARD_RECOVERY_KEY, stampBoardItem } from '../../utils/boardSync';
import { restoreLinkTitles } from '../known/restoreLinkTitles';
import { buildTrashAfterSync } from './buildTrashAfterSync';

const card = (id: number, fields: Partial<BoardItem> = {}): BoardItem => ({
  id,
  type: 'text',
  content: 'See https://tea.example',
  updatedAt: 5,
  ...fields,
});
const entry = (content: unknown, sourceKey = BOARD_KEY) => ({
  content,
  sourceKey,
  deletedAt: 'then',
});

test('the trash shows what any device deleted, and neither more nor less', () => {
  const [deleted, purged, restored] = [1, 2, 3].map((id) => card(id)) as [
    BoardItem,
    BoardItem,
    BoardItem,
  ];
  // Restored on the 18th, a day after its mark of deletion, card 3 counts as standing on the
  // board, so its trash entry has to go.
  const back = stampBoardItem(restored, restored, Date.parse('2026-09-18'), { restore: true });
  const task = entry({ id: 1 }, 'nefo-tasks');
  const unsent = entry(card(4));
  // Card 2 is marked in both buckets, so it is gone for good. Card 4 is marked in neither and
  // stays, although the recovery list lacks it.
  const tombstones = {
    [BOARD_KEY]: { 1: '2026-09-17', 2: '2026-09-17', 3: '2026-09-17' },
    [BOARD_RECOVERY_KEY]: { 2: '2026-09-18' },
  };
  const trash = [entry(purged), task, unsent, entry(restored), entry({ ...deleted, title: 'Tea' })];
  expect(buildTrashAfterSync(trash, [deleted, purged, restored], tombstones, [back])).toEqual([
    {
      content: expect.objectContaining({ id: 1, title: 'Tea' }),
      sourceKey: BOARD_KEY,
      deletedAt: '2026-09-17',
    },
    task,
    unsent,
  ]);
});

test.each<[string, Partial<BoardItem>, Partial<BoardItem>, object, BoardItem['metadata']]>([
  [
    'the merged card',
    { metadata: { title: 'Tea', icon: 'a' } },
    {},
    {},
    { title: 'Tea', icon: 'a' },
  ],
  ['this device', {}, { metadata: { title: 'Tea' } }, {}, { title: 'Tea' }],
  ['another text of this device', {}, { metadata: { title: 'Tea' }, content: '' }, {}, undefined],
  ['the cache', {}, {}, { title: 'Tea', titleEdited: true }, { title: 'Tea' }],
  ['a failed attempt', {}, {}, { title: 'Tea', isFetched: false }, undefined],
])('a title that the cloud lacks is taken from %s', (_source, merged, local, known, metadata) => {
  const cards = [card(1, merged)];
  const cache = { 'https://tea.example': known };
  const titled = restoreLinkTitles(
    cards,
    [card(1, local)],
    [card(1, { updatedAt: 50 })],
    cache,
    20,
  );
  // The clock passed in says 20, behind the cloud's 50, so the restored card is stamped 51 to be
  // later than the cloud's. Where no title is found, the very same array has to come back, not an
  // equal copy.
  if (metadata)
    expect(titled).toEqual([card(1, { metadata, updatedAt: new Date(51).toISOString() })]);
  else expect(titled).toBe(cards);
  // The cloud has a title, or not the card.
  expect(restoreLinkTitles(cards, cards, [card(1, { title: 'Green' })], cache)).toBe(cards);
  expect(restoreLinkTitles(cards, cards, [], cache)).toBe(cards);
});
