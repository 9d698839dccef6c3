import { expect, test } from 'vitest';
import { renderHook } from 'vitest-browser-react';
import { openSecondWindow } from '../../../tests/secondWindow';
import type { Task } from '../records/task';
import { useAsyncStickyState } from './useAsyncStickyState';

const KEY = 'nefo-tasks';
const store = (window: Window, ids: number[]) =>
  window.localStorage.setItem(KEY, JSON.stringify(ids.map((id) => ({ id, text: '' }))));
const stored = () => JSON.parse(localStorage.getItem(KEY) ?? '[]').map((task: Task) => task.id);

test('changes of two windows and of two screens all stay', async () => {
  const other = openSecondWindow();
  const add = (id: number) => (tasks: readonly Task[]) => [...tasks, { id, text: '' }];
  const list = await renderHook(() => useAsyncStickyState<readonly Task[]>([], KEY));
  const calendar = await renderHook(() => useAsyncStickyState<readonly Task[]>([], KEY));

  await list.act(() => {
    store(other, [1]);
    // The event has not arrived yet.
    expect(list.result.current[1](add(2))).toBe(true);
    expect(calendar.result.current[1](add(3))).toBe(true);
  });
  expect(stored()).toEqual([1, 2, 3]);
  expect(list.result.current[0]).toBe(calendar.result.current[0]);
});
