/*
 * Renders the hook in a real browser and checks its figures and the moments at which it reports a
 * new level.
 */
import { expect, test, vi } from 'vitest';
import { renderHook } from 'vitest-browser-react';
import { useLevel } from './useLevel';

const done = (count: number) =>
  Array.from({ length: count }, (_, id) => ({ id, text: '', done: true }));

test('the level counts completed tasks, and comes with the days and numbers of archived ones', async () => {
  const archivedTasks = [
    { id: 1, text: '', archivedAt: '2026-09-18T08:00:00.000Z', liked: true },
    { id: 2, text: '', archivedAt: '2026-09-16T08:30:00.000Z' },
    { id: 3, text: '' },
  ];
  const options = { tasks: done(4), archivedTasks, xpMultiplier: 1, onLevelUp() {} };
  const { result } = await renderHook(() => useLevel(options));
  // Two active days means that the clock is at least 24 but less than 48 hours past the earlier
  // `archivedAt`, which is the second task's. The third has none and is still counted as archived.
  expect(result.current).toEqual({
    level: 1,
    xpIntoLevel: 25,
    levelCost: 60,
    daysActive: 2,
    archivedCount: 3,
    likedCount: 1,
  });
});

test('only completed tasks bring a new level, not the start or an easier difficulty', async () => {
  const onLevelUp = vi.fn();
  // Each rerender replaces the earlier changes, so the multiplier is repeated; otherwise it would
  // fall back to 0.2.
  const { rerender } = await renderHook((changes?: object) => {
    const options = { tasks: done(7), archivedTasks: [], xpMultiplier: 0.2, onLevelUp };
    return useLevel({ ...options, ...changes });
  });
  await rerender({ xpMultiplier: 1 });
  await rerender({ xpMultiplier: 1, tasks: done(11) });
  await rerender({ xpMultiplier: 1, tasks: done(12) });
  expect(onLevelUp.mock.calls).toEqual([[2]]);
});
