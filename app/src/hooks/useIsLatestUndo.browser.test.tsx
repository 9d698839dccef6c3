/*
 * Checks which stack the undo key belongs to, using plain objects as refs to the stacks. The
 * numbers and the list of stacks are state of the module and live on from one test to the next, so
 * the tests compare only what is newer or older.
 */
import { expect, onTestFinished, test } from 'vitest';
import { renderHook } from 'vitest-browser-react';
import { writeText } from '../storage/storedText';
import { createUuid } from '../utils/createUuid';
import {
  addUndo,
  countChanges,
  loseUndos,
  useIsLatestUndo,
  withoutCounting,
  withUndoSequence,
} from './useIsLatestUndo';

test('the undo key belongs to the module with the newest change that can be undone', async () => {
  const older = withUndoSequence({});
  const [tasks, calendar] = [{ current: [older] }, { current: [withUndoSequence({})] }];
  const inTasks = await renderHook(() => useIsLatestUndo(tasks));
  const inCalendar = await renderHook(() => useIsLatestUndo(calendar));
  const whoUndoes = () => [inTasks.result.current(), inCalendar.result.current()];

  // The calendar's change was numbered after `older`, so it is the newest.
  expect(whoUndoes()).toEqual([false, true]);
  tasks.current = [withUndoSequence({}), older];
  // The same stack is registered twice for a moment, as while a card's large view is open.
  await (await renderHook(() => useIsLatestUndo(tasks))).unmount();
  expect(whoUndoes()).toEqual([true, false]);
  // As after an undo in the tasks. Only once the calendar's stack has gone is `older` the newest
  // change again.
  tasks.current = [older];
  await inCalendar.unmount();
  expect(inTasks.result.current()).toBe(true);
  tasks.current = [];
  expect(inTasks.result.current()).toBe(false);
});

test('the undo key takes back nothing older than a change that is in no stack', async () => {
  onTestFinished(countChanges());
  const stack: { current: ReturnType<typeof addUndo> } = { current: [] };
  const { result } = await renderHook(() => useIsLatestUndo(stack));
  const write = (key = 'nefo-tasks') => writeText(key, JSON.stringify([createUuid()]));
  const edit = async () => {
    write();
    stack.current = addUndo(stack.current, {});
    // Lets the microtask of `countChanges` run. It finds that `addUndo` has raised the sequence,
    // and so doesn't count the write as lost.
    await Promise.resolve();
    expect(result.current()).toBe(true);
  };

  await edit();
  await edit();
  // Imitates an undo: the newest change leaves the stack, and its write isn't counted.
  stack.current = stack.current.slice(1);
  withoutCounting(write);
  write('nefo-pasteboard-active-tab');
  await Promise.resolve();
  expect(result.current()).toBe(true);

  for (const lose of [write, () => loseUndos([withUndoSequence({})])]) {
    await edit();
    lose();
    await Promise.resolve();
    expect(result.current()).toBe(false);
    await edit();
    // The change before the lost one is now on top. Its number is lower than the lost one's, so it
    // stays out of reach until a press of the pointer.
    stack.current = stack.current.slice(1);
    expect(result.current()).toBe(false);
    window.dispatchEvent(new PointerEvent('pointerdown'));
    expect(result.current()).toBe(true);
  }

  const older = { current: [withUndoSequence({})] };
  const other = await renderHook(() => useIsLatestUndo(older));
  // If `older` has number n, these get n+1 to n+11. The stack keeps ten, so n+1 drops out and is
  // lost, which blocks n. Ten edits would drop only changes older than n.
  for (let edits = 0; edits < 11; edits++) await edit();
  stack.current = [];
  expect(other.result.current()).toBe(false);
});
