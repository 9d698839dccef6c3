import { cdp } from 'vitest/browser';

/** A real finger on the page's screen; where it stands counts from the window's top left corner. */
export const finger = {
  press: (x: number, y: number) => touch('touchStart', { x, y }),
  move: (x: number, y: number) => touch('touchMove', { x, y }),
  lift: () => touch('touchEnd'),
  /** The system takes the touch over, as for a call or a gesture of its own. */
  lose: () => touch('touchCancel'),
};

function touch(
  type: 'touchStart' | 'touchMove' | 'touchEnd' | 'touchCancel',
  ...points: { x: number; y: number }[]
) {
  // The test runner shows a high page smaller than it is.
  const scale = (window.frameElement?.getBoundingClientRect().width ?? innerWidth) / innerWidth;
  const touchPoints = points.map(({ x, y }) => ({ x: x * scale, y: y * scale }));
  return cdp().send('Input.dispatchTouchEvent', { type, touchPoints });
}
