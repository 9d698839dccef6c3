import { expect, test, vi } from 'vitest';
import { renderHook } from 'vitest-browser-react';
import { useTabSync } from './useTabSync';

const KEY = 'nefo-pasteboard-tabs';
const stored = () => JSON.parse(localStorage.getItem(KEY) ?? 'null');

test.each([
  ['a plain list', ['Home', 'Reading']],
  ['a list that was spread into a record', { 1: 'Reading', 0: 'Home' }],
])('%s becomes a stamped one', async (_shape, old) => {
  vi.spyOn(console, 'log').mockReturnValue();
  localStorage.setItem(KEY, JSON.stringify(old));
  const shown = await renderHook(() => useTabSync(KEY, false));
  expect(shown.result.current[0]).toEqual(['Home', 'Reading']);
  expect(stored()).toEqual(old);

  const { result, act } = await renderHook(() => useTabSync(KEY, true));
  expect(stored()).toMatchObject({ tabs: ['Home', 'Reading'], updatedAt: Date.now() });
  await act(() => result.current[1]((names) => names.filter((name) => name !== 'Home')));
  expect(stored()).toMatchObject({
    tabs: ['Reading'],
    _members: { Home: { present: false }, Reading: { present: true, order: 0 } },
  });
});
