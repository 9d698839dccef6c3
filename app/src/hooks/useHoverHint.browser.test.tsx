/*
 * Drives the hook with faked timers on a real viewport, first wide, then narrow.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderHook } from 'vitest-browser-react';
import { useHoverHint } from './useHoverHint';

// The size set in a test would otherwise stay for the next one.
afterEach(() => page.viewport(414, 896));

test('only the last hint is shown, after a second, and none on a narrow screen', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  await page.viewport(1000, 600);
  const { result, act } = await renderHook(() => useHoverHint<string>());
  const askFor = (page: string) => act(() => result.current[2](page));
  const passTime = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));

  await askFor('Home');
  await passTime(999);
  await askFor('Work');
  await passTime(999);
  // 1998 ms after Home was asked for, but only 999 ms after Work.
  expect(result.current[0]).toBeNull();
  await passTime(1);
  expect(result.current[0]).toBe('Work');

  await page.viewport(700, 600);
  // The browser reports the new width a little later, so this polls.
  await expect.poll(() => result.current[0]).toBeNull();
  await askFor('Home');
  await passTime(1000);
  expect(result.current[0]).toBeNull();
});
