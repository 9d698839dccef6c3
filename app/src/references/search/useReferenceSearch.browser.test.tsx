/*
 * Runs the search hook in a browser, once with the real worker and once with Worker removed, and
 * expects the same matches from both. The hook starts disabled, then gets a query with matches and
 * at last one that fits only a link's address.
 */
import { StrictMode } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { renderHook } from 'vitest-browser-react';
import type { BoardItem } from '../../records/card/boardItem';
import { useReferenceSearch } from './useReferenceSearch';

const CARDS: BoardItem[] = [
  { id: 1, type: 'text', content: 'Tea cups', createdAt: '2026-09-01T10:00:00Z' },
  { id: 2, type: 'text', content: `[Pot](${location.origin}/board/1)` },
];
const TASKS = [
  { id: 3, text: 'Tea for the cat', createdAt: '2026-09-02T10:00:00Z' },
  { id: 4, text: 'Drink tea', createdAt: '2026-09-03T10:00:00Z' },
];

afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

test.each(['with a worker', 'without workers'])('finds cards and tasks %s', async (how) => {
  const ask = vi.spyOn(Worker.prototype, 'postMessage');
  const giveUp = vi.spyOn(Worker.prototype, 'terminate');
  // Must follow the spies, which need Worker.prototype.
  if (how === 'without workers') vi.stubGlobal('Worker', undefined);
  const { result, rerender } = await renderHook(
    ({ query, enabled }: { query: string; enabled: boolean } = { query: '', enabled: false }) =>
      useReferenceSearch(CARDS, TASKS, undefined, query, { enabled, exclude: 'task:3' }),
    { wrapper: StrictMode },
  );
  const found = () => result.current.matches.map(({ title }) => title);
  expect(result.current).toEqual({ matches: [], pending: false });

  await rerender({ query: 'tea', enabled: true });
  // Task 3 contains the word too, but is excluded.
  await expect.poll(found).toEqual(['Drink tea', 'Tea cups']);
  // The address of a link isn't visible to the user, so it can't be found either.
  await rerender({ query: '/board/', enabled: true });
  // Matches are also empty while a search runs, so only the end of pending proves that nothing was
  // found.
  await expect.poll(() => result.current.pending).toBe(false);
  expect(found()).toEqual([]);
  expect(ask).toHaveBeenCalledTimes(how === 'with a worker' ? 2 : 0);
  // After giving up, the page would find the same matches, which would hide a broken worker.
  expect(giveUp).not.toHaveBeenCalled();
});
