/*
 * Drives the hook with a stubbed requestIdleCallback that only collects its callbacks, so each
 * test decides when the page is at rest. Lists are compared by identity with toBe, as the hook
 * does itself.
 */
import { useState } from 'react';
import { flushSync } from 'react-dom';
import { expect, test, vi } from 'vitest';
import { renderHook } from 'vitest-browser-react';
import type { Task } from '../records/task/task';
import { useListsAtRest } from './useListsAtRest';

test('a module shows its own change at once, and changes of other modules when the page is at rest', async () => {
  const waiting: (() => void)[] = [];
  vi.stubGlobal('requestIdleCallback', (work: () => void) => waiting.push(work));
  const [none, tea, rum] = [[], [{ id: 1, text: 'Tea' }], [{ id: 2, text: 'Rum' }]];
  const { result, rerender, act } = await renderHook((tasks: readonly Task[] = none) =>
    useListsAtRest(tasks),
  );

  // The mark set here lasts for one change: tea shows at once, while the later changes wait.
  result.current[1]();
  await rerender(tea);
  expect(result.current[0][0]).toBe(tea);

  await rerender(none);
  await rerender(rum);
  expect(result.current[0][0]).toBe(tea);
  // Run backwards, the callback for rum comes before the outdated one for none, which must then
  // not undo it.
  await act(() => {
    for (const work of waiting.reverse()) work();
  });
  expect(result.current[0][0]).toBe(rum);
});

test('a change that is taken back while it is about to be shown is not shown', async () => {
  const waiting: (() => void)[] = [];
  vi.stubGlobal('requestIdleCallback', (work: () => void) => waiting.push(work));
  const none: readonly Task[] = [];
  const { result, act } = await renderHook(() => {
    const [tasks, change] = useState(none);
    const [[shown]] = useListsAtRest(tasks);
    return { shown, change };
  });

  await act(() => result.current.change([{ id: 1, text: 'Tea' }]));
  await act(() => {
    for (const work of waiting) work();
    // The flush comes after the transition has begun but before it has rendered.
    flushSync(() => result.current.change(none));
  });
  expect(result.current.shown).toBe(none);
});
