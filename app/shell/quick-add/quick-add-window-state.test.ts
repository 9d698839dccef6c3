/*
 * Checks where the quick-add window is placed, on two displays side by side, first through the
 * bare calculation and then through the state with a real file and played windows.
 */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import type { Rectangle, ShellWindow } from '../runtime/desktopRuntime';
import { createQuickAddWindowState, sanitizeQuickAddWindowBounds } from './quick-add-window-state';

const createDisplay = (id: number, x: number, width: number) => ({
  id,
  bounds: { x, y: 0, width, height: 900 },
  workArea: { x, y: 25, width, height: 875 },
});
/**
 * The second display lies left of the first, from -1000 to 0, so negative positions are valid.
 */
const displays = [createDisplay(1, 0, 1440), createDisplay(2, -1000, 1000)];

// Without a place, x is (1440 - 700) / 2 = 370 and y is 25 + 72 = 97. In the third case the height
// is cut to 360, so y can be at most 25 + 875 - 360 = 540.
test.each([
  ['no place', {}, [370, 97, 82]],
  ['a place on the second display', { x: -900.4, y: 100, height: 200 }, [-900, 100, 200]],
  ['a place left of all displays', { x: -5000, y: 2000, height: 1000 }, [-1000, 540, 360]],
  ['a damaged place', { x: '5', y: null, height: Number.NaN }, [370, 97, 82]],
])('quick add with %s is within a display', (_what, stored, [x, y, height]) => {
  expect(sanitizeQuickAddWindowBounds(stored, displays)).toEqual({ x, y, width: 700, height });
});

function openState(stored?: string) {
  const folder = mkdtempSync(join(tmpdir(), 'tavrin-quick-add-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const file = join(folder, 'quick-add-window-state.json');
  if (stored) writeFileSync(file, stored);
  const windows: Record<'main' | 'quickAdd', ShellWindow | null> = { main: null, quickAdd: null };
  const state = createQuickAddWindowState({
    file,
    displays: { list: () => displays, pointer: () => ({ x: -10, y: 400 }) },
    getWindow: () => windows.quickAdd,
    getMainWindow: () => windows.main,
  });
  return { file, windows, state };
}

const createWindow = (bounds: Rectangle) =>
  ({ isDestroyed: () => false, getBounds: () => bounds }) as ShellWindow;

test('a window that was never open leaves the remembered place alone', () => {
  const { file, state, windows } = openState('{"x":10,"y":5000,"height":1000}');
  expect(state.saveQuickAddWindowState(state.captureQuickAddWindowBounds())).toBe(false);
  // The stored height of 1000 is first cut to 360, which moves y to 540. Only then is the height
  // dropped for the default of 82, and y stays at 540 although 818 would fit.
  expect(state.getQuickAddWindowBounds()).toEqual({ x: 10, y: 540, width: 700, height: 82 });

  windows.quickAdd = createWindow({ x: 20, y: 800, width: 700, height: 82 });
  state.captureQuickAddWindowBounds();
  // At a height of 82 the window could stay at 800, but 360 leaves room only down to 540.
  const bounds = state.getQuickAddWindowBounds(360);
  expect(bounds).toEqual({ x: 20, y: 540, width: 700, height: 360 });
  windows.quickAdd = null;
  expect(state.saveQuickAddWindowState()).toBe(true);
  expect(JSON.parse(readFileSync(file, 'utf8'))).toEqual(bounds);
});

test('without a remembered place it opens where the main window is, or else the pointer', () => {
  const { state, windows } = openState('[1]');
  windows.main = createWindow({ x: -100, y: 50, width: 1200, height: 800 });
  expect(state.getQuickAddWindowBounds()).toMatchObject({ x: 370, y: 97 });
  windows.main = null;
  // The first answer is remembered, so the pointer is not asked although the main window is gone.
  expect(state.getQuickAddWindowBounds(200)).toMatchObject({ x: 370, y: 97 });
  // A new state with no file uses the pointer at -10, on the second display: -1000 + (1000 - 700)
  // / 2 = -850.
  expect(openState().state.getQuickAddWindowBounds()).toMatchObject({ x: -850, y: 97 });
});
