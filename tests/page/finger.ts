import { onTestFinished } from 'vitest';
import { cdp } from 'vitest/browser';
import { toScreen } from './toScreen';

/** A real finger on the page's screen; where it stands counts from the window's top left corner. */
export const finger = {
  press(x: number, y: number) {
    // A test that fails on the way must not leave its finger to the next one.
    onTestFinished(async () => {
      await touch('touchCancel').catch(() => {});
    });
    return touch('touchStart', { x, y });
  },
  move: (x: number, y: number) => touch('touchMove', { x, y }),
  lift: () => touch('touchEnd'),
  /** The system takes the touch over, as for a call or a gesture of its own. */
  lose: () => touch('touchCancel'),
};

function touch(
  type: 'touchStart' | 'touchMove' | 'touchEnd' | 'touchCancel',
  ...points: { x: number; y: number }[]
) {
  return cdp().send('Input.dispatchTouchEvent', { type, touchPoints: points.map(toScreen) });
}
