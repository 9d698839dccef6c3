import type { Display, Point, ShellWindow, Size } from '../runtime/desktopRuntime';
import { findDisplay, getSharedArea } from '../runtime/findDisplay';
import { fitBounds } from './window-state';

/** Lies on a display as a whole. The one that it stood on may be gone. */
export function fitToDisplays(bounds: Size & Partial<Point>, displays: readonly Display[]) {
  const display = findDisplay(displays, { x: 0, y: 0, ...bounds });
  return display ? fitBounds(bounds, display.workArea) : bounds;
}

/** The system leaves a hidden window where it was when its display went away. */
export function bringOntoDisplay(window: ShellWindow, displays: readonly Display[]) {
  const bounds = window.getBounds();
  const isShown = displays.some((display) => getSharedArea(display.bounds, bounds) > 0);
  if (!isShown && displays[0]) window.setBounds(fitBounds(bounds, displays[0].workArea));
}
