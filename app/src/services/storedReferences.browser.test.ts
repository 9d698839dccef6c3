/*
 * Runs the rename function from the context's default value against lists in local storage,
 * without a provider around the hook. The tests cover what is written, what is announced and what
 * happens when a list can't be parsed.
 */
import { useContext } from 'react';
import { expect, test, vi } from 'vitest';
import { renderHook } from 'vitest-browser-react';
import type { BoardItem } from '../records/card/boardItem';
import { countBoardItemReferences, RenameReferenceContext } from './storedReferences';

const rum: BoardItem = { id: 9, type: 'text', content: 'Rum' };
const task = {
  id: 1,
  text: 'Drink [Tea](tavrin://board/7)',
  // Written by another device whose clock is ahead.
  updatedAt: '2026-09-18T11:24:00.000Z',
};

test('a link is renamed in the list that holds its task, and the change is announced', async () => {
  // The null entry checks that a damaged item doesn't keep the task beside it from being found.
  localStorage.setItem('nefo-archived-tasks', JSON.stringify([null, task]));
  const hear = vi.fn();
  window.addEventListener('local-storage', hear);
  const { result: rename } = await renderHook(() => useContext(RenameReferenceContext));
  expect(rename.current(task, 7, rum)).toBe(true);
  expect(localStorage.getItem('nefo-archived-tasks')).toContain('Drink [Rum](tavrin://board/9)');
  // One millisecond after the stored time, so the change counts as newer even though this device's
  // clock may be behind.
  expect(localStorage.getItem('nefo-archived-tasks')).toContain('11:24:00.001Z');
  // The link now leads to card 9, so nothing is left to rename and no second event is fired.
  expect(rename.current(task, 7, rum)).toBe(false);
  expect(hear).toHaveBeenCalledOnce();
});

test('a damaged list counts as one without links, and no link is renamed', async () => {
  localStorage.setItem('nefo-tasks', '{ no JSON');
  localStorage.setItem('nefo-archived-tasks', JSON.stringify([task]));
  localStorage.setItem(
    'nefo-pasteboard',
    JSON.stringify([null, rum, { ...rum, content: task.text }]),
  );
  // One link is in the archived task and one in the second card. The unreadable list, the null and
  // the plain card add none.
  expect(countBoardItemReferences([7])).toBe(2);

  const { result: rename } = await renderHook(() => useContext(RenameReferenceContext));
  // The task itself is in a readable list, yet the rename throws and leaves that list as it was.
  expect(() => rename.current(task, 7, rum)).toThrow();
  expect(localStorage.getItem('nefo-archived-tasks')).toBe(JSON.stringify([task]));
});
