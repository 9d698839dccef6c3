/*
 * Runs the hook in a real browser, with a second window that changes the same keys from outside.
 * The tests compare what the hook returns with what the storage holds, since a change that finds
 * no room stays on the screen alone. News from the other window comes with events, so it is polled
 * for.
 */
import { StrictMode } from 'react';
import { expect, test, vi } from 'vitest';
import { renderHook } from 'vitest-browser-react';
import { fillStorage } from '../../../tests/page/fillStorage';
import { openSecondWindow } from '../../../tests/page/secondWindow';
import { useStickyState } from './useStickyState';

const KEY = 'nefo-columns';

// `StrictMode` runs the effects twice. The second run finds the text that it would write already
// stored, so the default causes one event only.
test('the default is stored once, and so is each batch of changes', async () => {
  const writes = vi.fn();
  window.addEventListener('local-storage', writes);
  const { result, act } = await renderHook(() => useStickyState(1, KEY), { wrapper: StrictMode });
  expect(localStorage.getItem(KEY)).toBe('1');

  const [, setColumns] = result.current;
  await act(() => {
    // The second call continues from the first: 1 becomes 2, then 3. Only the 3 is written.
    setColumns(2);
    setColumns((columns) => columns + 1);
  });
  expect(localStorage.getItem(KEY)).toBe('3');
  expect(writes).toHaveBeenCalledTimes(2);
});

test('changes of other windows are shown without storing anything', async () => {
  const other = openSecondWindow();
  const { result } = await renderHook(() => useStickyState(1, KEY));

  other.localStorage.setItem(KEY, '5');
  await expect.poll(() => result.current[0]).toBe(5);
  other.localStorage.removeItem(KEY);
  await expect.poll(() => result.current[0]).toBe(1);
  other.localStorage.setItem(KEY, '6');
  await expect.poll(() => result.current[0]).toBe(6);
  // Unlike `removeItem`, `clear` names no key in its event, and the hook has to read its own key
  // then, too.
  other.localStorage.clear();
  await expect.poll(() => result.current[0]).toBe(1);
  expect(localStorage.getItem(KEY)).toBeNull();
});

test('a value that another window stores during the first render is kept', async () => {
  const other = openSecondWindow();
  let isFirst = true;
  const { result } = await renderHook(() => {
    const state = useStickyState('idle', KEY);
    // At this point the hook has already read the key as missing. Its layout effect reads again
    // before it stores the default, or else `"idle"` would replace `"running"`.
    if (isFirst) other.localStorage.setItem(KEY, '"running"');
    isFirst = false;
    return state;
  });
  expect(result.current[0]).toBe('running');
  expect(localStorage.getItem(KEY)).toBe('"running"');
});

test('a value of this tab is separate from the one that all windows share', async () => {
  const shared = await renderHook(() => useStickyState(1, KEY));
  const tab = await renderHook(() => useStickyState(2, KEY, { storage: 'session' }));
  await tab.act(() => tab.result.current[1](3));
  expect([shared.result.current[0], tab.result.current[0]]).toEqual([1, 3]);
  expect([localStorage.getItem(KEY), sessionStorage.getItem(KEY)]).toEqual(['1', '3']);
});

test('a value that could not be stored is shown with a message, and the next one is stored', async () => {
  const report = vi.fn();
  window.addEventListener('nefo-sync-toast', report);
  const { result, act } = await renderHook(() => useStickyState('', KEY));
  fillStorage();
  // This default finds no room either, but the user has changed nothing, so there is nothing to
  // report.
  await renderHook(() => useStickyState('default', 'nefo-other'));
  expect(report).not.toHaveBeenCalled();
  await act(() => result.current[1]('long'));
  expect(report).toHaveBeenCalledOnce();
  expect(result.current[0]).toBe('long');
  expect(localStorage.getItem(KEY)).toBe('""');

  localStorage.clear();
  await act(() => result.current[1]('next'));
  expect(localStorage.getItem(KEY)).toBe('"next"');
});

test('a change that found no room outlasts its screen, unless it is made again or taken back', async () => {
  const open = () => renderHook(() => useStickyState<object>({}, KEY), { wrapper: StrictMode });
  const names = { one: 'Garden with a pond', two: 'Office with a view' };
  localStorage.setItem(KEY, '{"one":"Home","two":"Work"}');
  const before = await open();
  fillStorage();
  await before.act(() => before.result.current[1](names));
  await before.unmount();

  const { result, act, unmount } = await open();
  expect(result.current[0]).toEqual(names);
  const large = await open();
  openSecondWindow().localStorage.setItem(KEY, '{"one":"Home","two":"Lab"}');
  // Only `two` was changed elsewhere, so `Lab` wins there, and the unsaved name in `one` stays.
  await expect.poll(() => result.current[0]).toEqual({ ...names, two: 'Lab' });
  // The storage already holds this text, so comparing texts alone would skip the step, and the
  // change that was kept aside would come back.
  await act(() => result.current[1]({ one: 'Home', two: 'Lab' }));
  expect(large.result.current[0]).toEqual({ one: 'Home', two: 'Lab' });
  await act(() => result.current[1](names));
  await unmount();
  await large.unmount();

  // This makes room again. Opening the hook then stores the kept change and drops the copy that
  // was kept aside.
  localStorage.removeItem('4194304-1');
  await open();
  expect(localStorage.getItem(KEY)).toBe(JSON.stringify(names));
  expect({ ...sessionStorage }).toEqual({});
});
