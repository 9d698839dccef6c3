import { StrictMode } from 'react';
import { expect, test, vi } from 'vitest';
import { renderHook } from 'vitest-browser-react';
import { openSecondWindow } from '../../../tests/secondWindow';
import { useStickyState } from './useStickyState';

const KEY = 'nefo-columns';

test('a default is stored once, and every window follows each change', async () => {
  const writes = vi.fn();
  window.addEventListener('local-storage', writes);
  const { result, act } = await renderHook(() => useStickyState(1, KEY), { wrapper: StrictMode });
  expect(localStorage.getItem(KEY)).toBe('1');

  await act(() => {
    result.current[1](2);
    result.current[1]((columns) => columns + 1);
  });
  expect(localStorage.getItem(KEY)).toBe('3');
  expect(writes).toHaveBeenCalledTimes(2);

  const other = openSecondWindow();
  await act(() => other.localStorage.setItem(KEY, '5'));
  await expect.poll(() => result.current[0]).toBe(5);
});
