/*
 * Checks that touch points alone make a touch device, with the value mocked before the second
 * render because the hook reads it while mounting.
 */
import { expect, test, vi } from 'vitest';
import { renderHook } from 'vitest-browser-react';
import { useTouchDevice } from './useTouchDevice';

test('a laptop with a touch screen counts as a touch device', async () => {
  expect((await renderHook(useTouchDevice)).result.current).toBe(false);
  vi.spyOn(navigator, 'maxTouchPoints', 'get').mockReturnValue(10);
  expect((await renderHook(useTouchDevice)).result.current).toBe(true);
  vi.restoreAllMocks();
});
