import { expect, test } from 'vitest';
import { renderHook } from 'vitest-browser-react';
import { useIsLatestUndo, withUndoSequence } from './useIsLatestUndo';

test('the undo key belongs to the module with the newest change that can be undone', async () => {
  const older = withUndoSequence({});
  const [tasks, calendar] = [{ current: [older] }, { current: [withUndoSequence({})] }];
  const inTasks = await renderHook(() => useIsLatestUndo(tasks));
  const inCalendar = await renderHook(() => useIsLatestUndo(calendar));
  const whoUndoes = () => [inTasks.result.current(), inCalendar.result.current()];

  expect(whoUndoes()).toEqual([false, true]);
  tasks.current = [withUndoSequence({}), older];
  // The same stack is registered twice for a moment, as while a card's large view is open.
  await (await renderHook(() => useIsLatestUndo(tasks))).unmount();
  expect(whoUndoes()).toEqual([true, false]);
  tasks.current = [older];
  await inCalendar.unmount();
  expect(inTasks.result.current()).toBe(true);
  tasks.current = [];
  expect(inTasks.result.current()).toBe(false);
});
