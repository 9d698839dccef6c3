/*
 * Checks that the quick add window comes back at a usable place, whatever was stored, and that its
 * last place can be saved after the window is gone. Two displays side by side, one with negative
 * coordinates, supply the limits.
 */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import type { ShellWindow } from '../runtime/desktopRuntime';
import { createQuickAddWindowState, sanitizeQuickAddWindowBounds } from './quick-add-window-state';

/**
 * The work area begins 25 below the top of the display and ends at 25 + 875 = 900.
 */
const createDisplay = (id: number, x: number, width: number) => ({
  id,
  bounds: { x, y: 0, width, height: 900 },
  workArea: { x, y: 25, width, height: 875 },
});
const displays = [createDisplay(1, 0, 1440), createDisplay(2, -1000, 1000)];

// Without a place, x is centred on the first display: (1440 - 700) / 2 = 370. In the third row the
// height is cut to 360, so y can be at most 900 - 360 = 540.
test.each([
  ['no place', {}, [370, 97, 82]],
  ['a place on the second display', { x: -900.4, y: 100, height: 200 }, [-900, 100, 200]],
  ['a place left of all displays', { x: -5000, y: 2000, height: 1000 }, [-1000, 540, 360]],
  ['a damaged place', { x: '5', y: null, height: Number.NaN }, [370, 97, 82]],
])('quick add with %s is within a display', (_what, stored, [x, y, height]) => {
  expect(sanitizeQuickAddWindowBounds(stored, displays)).toEqual({ x, y, width: 700, height });
});

test('a window that was never open leaves the remembered place alone', () => {
  const folder = mkdtempSync(join(tmpdir(), 'tavrin-quick-add-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const file = join(folder, 'quick-add-window-state.json');
  writeFileSync(file, '{"x":10,"y":50,"height":1000}');
  let window: ShellWindow | null = null;
  const state = createQuickAddWindowState({
    file,
    listDisplays: () => displays,
    getWindow: () => window,
  });
  // There is no window to capture, so nothing is saved and the file keeps its content.
  expect(state.saveQuickAddWindowState(state.captureQuickAddWindowBounds())).toBe(false);
  expect(state.readQuickAddWindowState()).toEqual({ x: 10, y: 50, width: 700, height: 360 });

  const bounds = { x: 20, y: 60, width: 700, height: 82 };
  window = { isDestroyed: () => false, getBounds: () => bounds } as ShellWindow;
  state.captureQuickAddWindowBounds();
  // The window is gone before the save, so the bounds captured earlier must be the ones written.
  window = null;
  expect(state.saveQuickAddWindowState()).toBe(true);
  expect(JSON.parse(readFileSync(file, 'utf8'))).toEqual(bounds);
});
