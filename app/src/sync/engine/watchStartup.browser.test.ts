/*
 * Counts how often watchStartup calls a mocked coordinateStartup after each page event, while
 * document.hidden and navigator.onLine are faked.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { watchStartup } from './watchStartup';

afterEach(() => void vi.restoreAllMocks());

test('a page starts to synchronise once it is shown and online, and again after a failure', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const isHidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  const isOnline = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  const coordinateStartup = vi.fn().mockRejectedValueOnce(new Error('JWT expired'));
  const { stop } = watchStartup({ coordinateStartup });
  const tell = async (target: EventTarget, type: string) => {
    target.dispatchEvent(new Event(type));
    // Lets the run settle first; while one is still going, start would return it instead of
    // calling again.
    await new Promise((resolve) => setTimeout(resolve));
    return coordinateStartup.mock.calls.length;
  };

  isHidden.mockReturnValue(false);
  // Shown but still offline, the page counts as away, so the start remains deferred.
  expect(await tell(document, 'visibilitychange')).toBe(0);
  isOnline.mockReturnValue(true);
  expect(await tell(window, 'online')).toBe(1);
  // The first one failed, the second did not.
  expect(await tell(window, 'online')).toBe(2);
  expect(await tell(window, 'online')).toBe(2);

  // Nothing is deferred now, so only this waiting import makes the event start another run.
  localStorage.setItem('nefo-sync-paused', 'true');
  expect(await tell(window, 'online')).toBe(3);
  stop();
  expect(await tell(window, 'online')).toBe(3);
});
