/*
 * Checks with faked timers that a second mark replaces the first and gets the full two seconds.
 */
import { expect, test, vi } from 'vitest';
import { renderHook } from 'vitest-browser-react';
import { useFlashId } from './useFlashId';

test('the last marked item stays marked for two seconds', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const { result, act } = await renderHook(() => useFlashId<number>());
  const passTime = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));
  await act(() => result.current[1](17));
  await passTime(1999);
  await act(() => result.current[1](18));
  // 3998 ms have passed now. The timer of 17, due at 2000 ms, would have removed 18.
  await passTime(1999);
  expect(result.current[0]).toBe(18);
  await passTime(1);
  expect(result.current[0]).toBeNull();
});
