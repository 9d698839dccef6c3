import { cdp } from 'vitest/browser';
import { toScreen } from './toScreen';

/** Sends real mouse events, to test what happens between press and release, except native drags. */
export const mouse = {
  /** `clickCount` is 2 for the second click of a double click. */
  press: (x: number, y: number, clickCount = 1) => send('mousePressed', x, y, 1, clickCount),
  move: (x: number, y: number) => send('mouseMoved', x, y, 1),
  lift: (x: number, y: number, clickCount = 1) => send('mouseReleased', x, y, 0, clickCount),
};

function send(
  type: 'mousePressed' | 'mouseMoved' | 'mouseReleased',
  x: number,
  y: number,
  buttons: 0 | 1,
  clickCount = 1,
) {
  const point = toScreen({ x, y });
  return cdp().send('Input.dispatchMouseEvent', {
    type,
    ...point,
    button: 'left',
    buttons,
    clickCount,
  });
}
