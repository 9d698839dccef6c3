/*
 * Checks that a page loaded through the browser's history leaves a closed page's draft alone for
 * four seconds, then takes it over.
 */
import { expect, test, vi } from 'vitest';

test('a tab that is loaded again leaves others the time to take back their drafts', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  const load = { type: 'back_forward' } as PerformanceNavigationTiming;
  const entries = vi.spyOn(performance, 'getEntriesByType').mockReturnValue([load]);
  // Looks at once how the page was loaded.
  const { readDraft } = await import('./drafts');
  entries.mockRestore();
  const key = 'nefo-brain-dump-input-draft';
  localStorage.setItem('nefo-closed-page-1', JSON.stringify({ [key]: 'Call Mina' }));
  expect(readDraft(key)).toBeNull();
  await vi.advanceTimersByTimeAsync(3900);
  expect(readDraft(key)).toBeNull();
  await vi.advanceTimersByTimeAsync(100);
  // 3900 and 100 ms make up the 4000 of `START_MS`, but the lock that gives the turn is granted
  // asynchronously, so the draft may come slightly later.
  await vi.waitFor(() => expect(readDraft(key)).toBe('Call Mina'));
});
