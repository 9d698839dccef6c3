import { StrictMode } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { renderHook } from 'vitest-browser-react';
import { fillStorage } from '../../../tests/page/fillStorage';
import { openSecondWindow } from '../../../tests/page/secondWindow';
import { serializeBoardItems } from '../board/state/serializeBoardItems';
import { stampCards } from '../board/state/stampCards';
import type { BoardItem } from '../records/card/boardItem';
import { mendTexts } from '../storage/mendTexts';
import { useAsyncStickyState } from './useAsyncStickyState';

afterEach(() => void vi.restoreAllMocks());

const KEY = 'nefo-tasks';
const BOARD = 'nefo-pasteboard';

type Entry = { id: number };
const ids = (list: readonly Entry[]) => list.map(({ id }) => id);
const add = (id: number) => (list: readonly Entry[]) => [...list, { id }];
const storedIds = (key = KEY) => ids(JSON.parse(localStorage.getItem(key) ?? '[]'));
const openList = () =>
  renderHook(() => useAsyncStickyState<readonly Entry[]>([], KEY), { wrapper: StrictMode });

function fillAndMend() {
  fillStorage();
  void mendTexts(new Promise(() => {}));
}

/** Writes as the desktop application does, which announces its changes by this event. */
function writeAsShell(text: string) {
  // Must be read before the write, or the event would carry the new text as the old one too.
  const oldValue = localStorage.getItem(KEY);
  localStorage.setItem(KEY, text);
  const event = { key: KEY, oldValue, newValue: text, storageArea: localStorage };
  window.dispatchEvent(new StorageEvent('local-storage', event));
}

test('two screens, another window and the desktop application keep each other’s changes', async () => {
  const other = openSecondWindow();
  const [list, calendar] = [await openList(), await openList()];
  // Listens before the other window writes, so that the event cannot be missed.
  const told = new Promise((resolve) =>
    window.addEventListener('storage', resolve, { once: true }),
  );

  // All five writes happen in one synchronous run, so no storage event from the other window can
  // arrive between them. Each update has to find the earlier changes in storage by itself.
  await list.act(() => {
    other.localStorage.setItem(KEY, '[{"id":1}]');
    // This window has not yet received an event for that change.
    expect(list.result.current[1](add(2))).toBe(true);
    expect(calendar.result.current[1](add(3))).toBe(true);
    writeAsShell(JSON.stringify([...storedIds(), 4].map((id) => ({ id }))));
    expect(list.result.current[1](add(5))).toBe(true);
  });

  expect(storedIds()).toEqual([1, 2, 3, 4, 5]);
  expect(ids(list.result.current[0])).toEqual([1, 2, 3, 4, 5]);
  // Asks for the very same array, not an equal one: both hooks share one parsed copy of the text.
  expect(calendar.result.current[0]).toBe(list.result.current[0]);

  // The late event of the first change would also make the list read storage again.
  await told;
  // Clearing sends an event whose key is null, which has to count as a change of this key. Without
  // a text, the value falls back to the default, an empty list.
  other.localStorage.clear();
  await expect.poll(() => list.result.current[0]).toEqual([]);
});

test('an unchanged list is not stored, announced or rendered again', async () => {
  localStorage.setItem(KEY, '[{"id":1}]');
  const announced = vi.fn();
  window.addEventListener('local-storage', announced);
  const draw = vi.fn();
  const { result, act } = await renderHook(() => {
    draw();
    return useAsyncStickyState<readonly Entry[]>([], KEY);
  });

  await act(() => {
    expect(result.current[1]((list) => list)).toBe(true);
    // Unlike the line above, this passes a new array, so only the comparison of the resulting
    // texts can tell that nothing changed.
    expect(result.current[1]([{ id: 1 }])).toBe(true);
  });
  expect(announced).not.toHaveBeenCalled();
  // The new array may have caused a render of its own, which must not count below.
  draw.mockClear();
  await act(() => writeAsShell('[{"id":1}]'));
  expect(draw).not.toHaveBeenCalled();
});

test.each([
  ['a full storage', '[{"id":1}]', fillStorage, true],
  ['an unreadable text', '[{"id":1', () => {}, false],
  ['no room for mending a cut list', '[{"id":1},{"id":2', fillAndMend, true],
])('with %s nothing changes, and a message says so', async (_fault, stored, prepare, isFull) => {
  localStorage.setItem(KEY, stored);
  vi.spyOn(console, 'error').mockReturnValue();
  vi.spyOn(console, 'warn').mockReturnValue();
  const toast = vi.fn();
  window.addEventListener('nefo-sync-toast', (event) => toast((event as CustomEvent).detail));
  const { result, act } = await openList();
  const before = result.current[0];
  // Comes after the list was stored and opened, as a full storage would already refuse that first
  // write.
  prepare();

  await act(() => {
    // The first failure is silent on request, the second is not, so exactly one message is
    // expected below.
    expect(result.current[1](add(2), { notifyError: false })).toBe(false);
    expect(toast).not.toHaveBeenCalled();
    expect(result.current[1](add(2))).toBe(false);
  });
  expect(toast.mock.calls).toEqual([
    [{ kind: 'error', scope: 'local', reason: expect.stringMatching(/./), isFull }],
  ]);
  expect(localStorage.getItem(KEY)).toBe(stored);
  expect(result.current[0]).toBe(before);
});

test('a card whose image is still loading stays on this board while other windows change the board', async () => {
  const card = (id: number): BoardItem => ({ id, type: 'text', content: `${id}` });
  const picture: BoardItem = { ...card(2), type: 'image', isImagePending: true };
  const { result, act } = await renderHook(() =>
    useAsyncStickyState<readonly BoardItem[]>([], BOARD, {
      serialize: serializeBoardItems,
      stamp: stampCards,
    }),
  );
  await act(() => result.current[1]([card(1), picture, card(3)]));
  expect(storedIds(BOARD)).toEqual([1, 3]);

  const stored: BoardItem[] = JSON.parse(localStorage.getItem(BOARD) ?? '');
  expect(stored[0]?._boardSync?.revision).toBeGreaterThan(0);
  // The other window drops card 3 and adds card 4. This window holds 1, 2, 3 but had saved only 1
  // and 3, so just card 2 counts as unsaved and returns to its place 1, giving 1, 2, 4. Card 3
  // stays removed.
  openSecondWindow().localStorage.setItem(BOARD, JSON.stringify([stored[0], card(4)]));
  await expect.poll(() => result.current[0].map(({ id }) => id)).toEqual([1, 2, 4]);

  // No longer pending, the picture is now written along with the others.
  await act(() =>
    result.current[1]((cards) => cards.map((c) => ({ ...c, isImagePending: false }))),
  );
  expect(storedIds(BOARD)).toEqual([1, 2, 4]);
});

test('a board with an empty entry can still be changed', async () => {
  localStorage.setItem(BOARD, '[null,{"id":1}]');
  const { result, act } = await renderHook(() =>
    useAsyncStickyState<readonly BoardItem[]>([], BOARD),
  );
  // Reading c.id would throw on null, so the empty entry must not reach this function.
  await act(() => result.current[1]((cards) => cards.map((c) => ({ ...c, pinned: c.id === 1 }))));
  expect(JSON.parse(localStorage.getItem(BOARD) ?? '')).toMatchObject([{ id: 1, pinned: true }]);
});
