import type { Display, Point, ShellWindow, Size } from '../runtime/desktopRuntime';
import { findDisplay, getSharedArea } from '../runtime/findDisplay';
import { fitBounds } from './window-state';

/** Fits a window into the display on which it lies, or into the primary one if its former display is gone. */
export function fitToDisplays(bounds: Size & Partial<Point>, displays: readonly Display[]) {
  const display = findDisplay(displays, { x: 0, y: 0, ...bounds });
  return display ? fitBounds(bounds, display.workArea) : bounds;
}

/**
 * Moves a window that lies on no display to the primary one. When a display is removed, the system
 * leaves hidden windows where they were.
 */
export function bringOntoDisplay(window: ShellWindow, displays: readonly Display[]) {
  const bounds = window.getBounds();
  const isShown = displays.some((display) => getSharedArea(display.bounds, bounds) > 0);
  if (!isShown && displays[0]) window.setBounds(fitBounds(bounds, displays[0].workArea));
}
