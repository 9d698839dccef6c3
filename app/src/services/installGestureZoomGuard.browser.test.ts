/*
 * Checks that the guard cancels gesture events and moves with two fingers but not with one, and
 * that it cancels neither once removed.
 */
import { expect, test } from 'vitest';
import { installGestureZoomGuard } from './installGestureZoomGuard';

test('two fingers cannot zoom the page, and one finger still scrolls it', () => {
  const touch = (fingers: number) => {
    const touches = Array.from(
      { length: fingers },
      (_, identifier) => new Touch({ identifier, target: document.body }),
    );
    return new TouchEvent('touchmove', { touches, cancelable: true });
  };
  // dispatchEvent returns false if a listener called preventDefault, which has an effect only on
  // cancelable events.
  const isBlocked = (event: Event) => !document.dispatchEvent(event);
  const gesture = () => new Event('gesturestart', { cancelable: true });

  const remove = installGestureZoomGuard();
  expect([gesture(), touch(2), touch(1)].map(isBlocked)).toEqual([true, true, false]);
  remove();
  expect([gesture(), touch(2)].map(isBlocked)).toEqual([false, false]);
});
