import { onTestFinished } from 'vitest';
import { cdp } from 'vitest/browser';
import { toScreen } from './toScreen';

/** Touches the page as a real finger does. Places count from the window's top left corner. */
export const finger = {
  press(x: number, y: number) {
    // A test that fails must not leave its finger on the screen for the next one.
    onTestFinished(async () => {
      await touch('touchCancel').catch(() => {});
    });
    return touch('touchStart', { x, y });
  },
  move: (x: number, y: number) => touch('touchMove', { x, y }),
  lift: () => touch('touchEnd'),
  /** Cancels the touch, as the system does for a call or for a gesture of its own. */
  lose: () => touch('touchCancel'),
};

function touch(
  type: 'touchStart' | 'touchMove' | 'touchEnd' | 'touchCancel',
  ...points: { x: number; y: number }[]
) {
  return cdp().send('Input.dispatchTouchEvent', { type, touchPoints: points.map(toScreen) });
}
