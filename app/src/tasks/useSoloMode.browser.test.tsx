/*
 * Checks which task gets the focus when solo mode is switched on, with the tasks and the shown
 * page taken from localStorage.
 */
import { expect, test } from 'vitest';
import { renderHook } from 'vitest-browser-react';
import { useSoloMode } from './useSoloMode';

test('solo mode begins with an open task, even if the shown page has none', async () => {
  const tasks = [
    { id: 1, text: 'Call Ada', done: true, partition: 'brain-dump-secondary' },
    { id: 2, text: 'Buy milk' },
    { id: 3, text: 'Water the plants' },
  ];
  // The only task of the secondary page is done, so the focus must fall to task 2, the first open
  // one elsewhere.
  localStorage.setItem('nefo-tasks', JSON.stringify(tasks));
  localStorage.setItem('nefo-brain-dump-page', '"brain-dump-secondary"');
  const { result, act } = await renderHook(() => useSoloMode());

  await act(() => result.current.toggleSoloMode());
  expect(result.current).toMatchObject({ isSoloMode: true, focusedTaskId: 2 });

  // Task 3 is still open, so switching off and on again keeps it instead of going back to 2.
  await act(() => result.current.setFocusedTaskId(3));
  await act(() => result.current.toggleSoloMode());
  await act(() => result.current.toggleSoloMode());
  expect(result.current).toMatchObject({ isSoloMode: true, focusedTaskId: 3 });
});

test('solo mode can begin with a given task, or keep the focused one', async () => {
  const options = { getInitialTaskId: () => 5, preserveSelection: false };
  const { result, act, rerender } = await renderHook(() => useSoloMode(options));
  await act(() => result.current.toggleSoloMode());
  expect(result.current.focusedTaskId).toBe(5);

  await act(() => result.current.setFocusedTaskId(null));
  await act(() => result.current.toggleSoloMode());
  // The hook reads the options while rendering, so the change counts only after the rerender. The
  // null then stays, although getInitialTaskId would give 5.
  options.preserveSelection = true;
  await rerender();
  await act(() => result.current.toggleSoloMode());
  expect(result.current).toMatchObject({ isSoloMode: true, focusedTaskId: null });
});
