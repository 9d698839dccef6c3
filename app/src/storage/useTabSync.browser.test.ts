/*
 * Runs the tab hook on real page storage: first with older shapes of the list, then with a second
 * window that writes to the same key. What the hook returns and what is stored are checked apart,
 * since a disabled hook may read an old shape but must not rewrite it.
 */
import { expect, test, vi } from 'vitest';
import { renderHook } from 'vitest-browser-react';
import { openSecondWindow } from '../../../tests/page/secondWindow';
import { stampPartitionList } from '../utils/boardSync';
import { useTabSync } from './useTabSync';

const KEY = 'nefo-pasteboard-tabs';
const stored = () => JSON.parse(localStorage.getItem(KEY) ?? 'null');

test.each([
  ['a plain list', ['Home', 'Reading']],
  [
    'a list of records',
    [
      { id: 1, name: 'Home' },
      { id: 2, name: 'Reading' },
    ],
  ],
  ['a list that was spread into a record', { 1: 'Reading', 0: 'Home' }],
])('%s becomes a stamped one', async (_shape, old) => {
  vi.spyOn(console, 'log').mockReturnValue();
  localStorage.setItem(KEY, JSON.stringify(old));
  const shown = await renderHook(() => useTabSync(KEY, false));
  expect(shown.result.current[0]).toEqual(['Home', 'Reading']);
  expect(stored()).toEqual(old);

  const { result, act } = await renderHook(() => useTabSync(KEY, true));
  expect(stored()).toMatchObject({ tabs: ['Home', 'Reading'], updatedAt: Date.now() });
  // The removed tab stays among the members as not present, and Reading moves up to order 0.
  await act(() => result.current[1]((names) => names.filter((name) => name !== 'Home')));
  expect(stored()).toMatchObject({
    tabs: ['Reading'],
    _members: { Home: { present: false }, Reading: { present: true, order: 0 } },
  });
});

test('tabs that two windows change at once all stay', async () => {
  const other = openSecondWindow();
  const { result, act } = await renderHook(() => useTabSync(KEY, true));
  await act(() => {
    // Each change starts from the stored text, not from the drawn names: Home is read, Reading is
    // added, and the second call finds both before it adds Music.
    other.localStorage.setItem(KEY, JSON.stringify(stampPartitionList(stored(), ['Home'])));
    // No event has told this window yet.
    result.current[1]((names) => [...names, 'Reading']);
    result.current[1]((names) => [...names, 'Music']);
  });
  expect(result.current[0]).toEqual(['Home', 'Reading', 'Music']);
});
