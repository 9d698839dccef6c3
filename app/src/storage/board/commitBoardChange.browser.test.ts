/*
 * Checks deletions, restores and tab changes of board cards against `localStorage`: what the
 * board, the trash and the marks of deletions hold afterwards, and what is left when a change
 * fails. The marks give the time of a deletion by storage key and card id, and a card that is
 * stamped later counts as not deleted. Where no screen holds the board, `setStoredItems` takes the
 * part of its setter.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { renderHook } from 'vitest-browser-react';
import { useAsyncStickyState } from '../../hooks/useAsyncStickyState';
import type { BoardItem } from '../../records/card/boardItem';
import { BOARD_KEY, isBoardItemDeleted, stampBoardItem } from '../../utils/boardSync';
import { listenToStorage } from '../storedText';
import { commitBoardChange } from './commitBoardChange';
import { restoreBoardItemFromTrash } from './restoreBoardItemFromTrash';
import { readStoredItems, setStoredItems } from './storedItems';
import { trashBoardItems } from './trashBoardItems';

const TABS = 'nefo-pasteboard-tabs';
const ARCHIVED_TABS = 'nefo-pasteboard-archived-tabs';
/**
 * A missing key reads as null, which tells an absent trash from an empty one.
 */
const read = (key: string) => JSON.parse(localStorage.getItem(key) ?? 'null');
const store = (key: string, value: unknown) => localStorage.setItem(key, JSON.stringify(value));
const card = (id: number, more: Partial<BoardItem> = {}): BoardItem => ({
  id,
  type: 'text',
  content: `Card ${id}`,
  ...more,
});

test('a deleted card goes to the trash and comes back for every device', async () => {
  // Another device stamped this card with a clock that is a day ahead.
  const ahead = Date.now() + 86_400_000;
  const tea = stampBoardItem(undefined, card(1), ahead);
  // A card with a pending image is left out when the board is stored, so it exists only in the
  // screen's state, and the deletion must not drop it there.
  const image = card(3, { type: 'image', isImagePending: true });
  store(BOARD_KEY, [tea, card(2)]);
  store('nefo-trash-bin', [{ content: 'older', sourceKey: 'nefo-tasks', deletedAt: '' }]);
  const board = await renderHook(() =>
    useAsyncStickyState<readonly BoardItem[]>([], BOARD_KEY, {
      serialize: (items) => items.filter((item) => !item.isImagePending),
    }),
  );
  await board.act(() => board.result.current[1]((items) => [image, ...items]));

  const announced = listenToWrites();
  await board.act(() => {
    const setItems = board.result.current[1];
    expect(trashBoardItems({ ids: ['1'], setItems })).toEqual({ ok: true, items: [tea] });
  });
  expect(announced).toEqual([BOARD_KEY, 'nefo-trash-bin', 'nefo-deleted-ids']);
  expect(board.result.current[0].map(({ id }) => id)).toEqual([3, 2]);
  const deletedAt = read('nefo-deleted-ids')[BOARD_KEY][1];
  // With a mark at today's time, the card's stamp from tomorrow would win and the card would come
  // back.
  expect(Date.parse(deletedAt)).toBeGreaterThan(ahead);
  expect(read('nefo-trash-bin')).toMatchObject([{ content: tea, deletedAt }, { content: 'older' }]);

  await board.act(() => expect(restoreBoardItemFromTrash(1)).toBe(true));
  const [, , restored] = board.result.current[0];
  expect(restored).toMatchObject({ id: 1, content: 'Card 1', updatedAt: new Date().toISOString() });
  // The restored card needs a stamp later than a deletion time that itself lies a day ahead.
  expect(isBoardItemDeleted(restored as BoardItem, deletedAt)).toBe(false);
  expect(read('nefo-deleted-ids')).toEqual({});
  expect(read('nefo-trash-bin')).toMatchObject([{ content: 'older' }]);
  expect(restoreBoardItemFromTrash(1)).toBe(false);
});

test('a field that another program has changed keeps that time when the card is changed here', () => {
  setStoredItems(() => [card(1)]);
  const [tea] = readStoredItems() as [BoardItem];
  const updatedAt = Date.now() + 60_000;
  // Writes past the stamping: the content and `updatedAt` are new, but `_boardSync` still
  // describes the old content.
  store(BOARD_KEY, [{ ...tea, content: 'Coffee', updatedAt }]);
  setStoredItems((cards) => cards.map((item) => ({ ...item, pinned: true })));
  const { fields } = read(BOARD_KEY)[0]._boardSync;
  // The pin is set now, yet the content gets the other program's time, a minute ahead, and the
  // untouched `type` keeps its old stamp.
  expect(fields.content.at).toBe(updatedAt);
  expect(fields.type).toEqual(tea._boardSync?.fields.type);
});

test('an undone deletion wins over the tombstone also when the trash was emptied', () => {
  store(BOARD_KEY, [card(1)]);
  const { items } = trashBoardItems({ ids: [1], setItems: setStoredItems });
  const deletedAt = read('nefo-deleted-ids')[BOARD_KEY][1];
  // From here on, the copies that the deletion returned are the only ones left.
  localStorage.removeItem('nefo-trash-bin');
  commitBoardChange({
    updateItems: (cards) => [...items, ...cards],
    setItems: setStoredItems,
    history: true,
  });
  expect(readStoredItems()).toMatchObject([{ id: 1 }]);
  expect(isBoardItemDeleted(readStoredItems()[0] as BoardItem, deletedAt)).toBe(false);
});

// A deletion must be dated after the card's stamp, but a `Date` ends at 8.64e15 ms, so neither
// revision leaves room for a later date.
test.each([1e300, 8.64e15])('a card whose revision is %s can be deleted', (revision) => {
  const clocks = { version: 1, fields: {}, thoughts: {}, restoredAt: 0 } as const;
  store(BOARD_KEY, [card(1, { _boardSync: { ...clocks, revision } })]);
  expect(trashBoardItems({ ids: [1], setItems: setStoredItems }).ok).toBe(true);
  expect(readStoredItems()).toEqual([]);
});

test('a deleted tab leaves both lists, and its cards leave the tab unless they are archived', () => {
  const archived = card(2, { partition: 'Tea', archivedAt: '2026-09-01' });
  store(BOARD_KEY, [card(1, { tab: 'Tea' }), archived, card(3, { partition: 'Cups' })]);
  store(TABS, ['Cups', 'Tea']);
  store(ARCHIVED_TABS, ['Cups']);
  trashBoardItems({ partition: 'Tea', deleteContents: false, setItems: setStoredItems });
  // Card 1 named its tab in `tab` and loses it; the archived card 2 keeps `Tea` in `partition`.
  expect(readStoredItems().map(({ tab, partition }) => tab ?? partition)).toEqual([
    undefined,
    'Tea',
    'Cups',
  ]);
  // The list that held the tab now also records its absence, while the list without it stays a
  // plain array.
  expect(read(TABS)).toMatchObject({ tabs: ['Cups'], _members: { Tea: { present: false } } });
  expect(read(ARCHIVED_TABS)).toEqual(['Cups']);
  expect(read('nefo-trash-bin')).toBeNull();
});

test.each([
  ['was reported by the setter', () => false, []],
  [
    'is reported once',
    () => {
      throw new Error('full');
    },
    ['full'],
  ],
])('a change that cannot be stored leaves all as it was and %s', (_case, setItems, reasons) => {
  const [reported, announced] = [listenToFailures(), listenToWrites()];
  store(BOARD_KEY, [card(1, { partition: 'Tea' })]);
  store(TABS, ['Tea']);
  const before = { ...localStorage };
  expect(trashBoardItems({ partition: 'Tea', setItems })).toEqual({ ok: false, items: [] });
  expect({ ...localStorage }).toEqual(before);
  expect(reported).toEqual(reasons);
  // No write is announced, not even one that was taken back afterwards.
  expect(announced).toEqual([]);
});

test.each([
  ['another key', 'nefo-deleted-ids', []],
  ['the board, which shrank before the trash could grow,', BOARD_KEY, ['nefo-trash-bin']],
])('the trash keeps its copies when %s cannot be put back', (_case, lostKey, fullKeys) => {
  onTestFinished(() => void vi.restoreAllMocks());
  store(BOARD_KEY, [card(1, { partition: 'Tea' })]);
  store(TABS, ['Tea']);
  // The mock makes only `setItem` fail, so this key needs an old text that must be written back.
  store('nefo-deleted-ids', {});
  const failing = new Set(fullKeys);
  const { setItem } = Storage.prototype;
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(function (this: Storage, key, text) {
    // `delete` answers true once per key, so a key fails on its next write and works again after
    // that.
    if (failing.delete(key)) throw new Error('full');
    setItem.call(this, key, text);
  });
  const setItems = () => {
    // The failure is armed while the setter runs, after the first writes, so it hits the attempt
    // to put the old text back.
    failing.add(lostKey);
    return false;
  };
  expect(trashBoardItems({ partition: 'Tea', setItems }).ok).toBe(false);
  // Proves that the arranged failures really happened.
  expect(failing.size).toBe(0);
  expect(read('nefo-trash-bin')).toMatchObject([{ content: { id: 1 } }]);
});

test('a damaged trash and damaged marks of deletions stop no deletion', () => {
  store(BOARD_KEY, [card(1)]);
  store('nefo-trash-bin', 'damaged');
  store('nefo-deleted-ids', 'damaged');
  expect(trashBoardItems({ ids: [1], setItems: setStoredItems }).ok).toBe(true);
  // The damaged content isn't a list, so it is kept as one entry behind the new one.
  expect(read('nefo-trash-bin')).toMatchObject([{ content: { id: 1 } }, 'damaged']);
  expect(read('nefo-deleted-ids')).toMatchObject({ [BOARD_KEY]: { 1: expect.any(String) } });
});

function listenToFailures(): string[] {
  const reasons: string[] = [];
  const hear = (event: Event) => reasons.push((event as CustomEvent).detail.reason);
  window.addEventListener('nefo-sync-toast', hear);
  onTestFinished(() => window.removeEventListener('nefo-sync-toast', hear));
  return reasons;
}

function listenToWrites(): (string | null)[] {
  const keys: (string | null)[] = [];
  onTestFinished(listenToStorage((key) => keys.push(key)));
  return keys;
}
