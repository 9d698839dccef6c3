import { cdp } from 'vitest/browser';
import { toScreen } from './toScreen';

/** A real mouse, for what happens between its press and its release; it cannot begin a native drag. */
export const mouse = {
  /** The second click of a double one has the count 2. */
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
