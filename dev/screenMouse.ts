import type { Desktop, DesktopWindow } from '../app/shell/runtime/startDesktop';
import { listShown } from './screenWindows';

type Point = { x: number; y: number };

/**
 * A mouse that moves in coordinates of the screen. The shell can read its position. Events go to
 * the window below it or, while the button is pressed, to the one where it was pressed.
 */
export function takeMouse(desktop: Desktop) {
  let at = { x: 0, y: 0 };
  let below: DesktopWindow | undefined;
  let isPressed = false;

  async function moveOne(point: Point) {
    at = point;
    desktop.movePointer(point);
    const next = isPressed ? below : findWindow();
    if (below && below.id !== next?.id && below.visible) await below.page.mouse.move(-9, -9);
    below = next;
    if (below) await below.page.mouse.move(point.x - below.bounds.x, point.y - below.bounds.y);
  }

  const findWindow = () =>
    listShown(desktop).findLast(({ clickThrough, bounds: { x, y, width, height } }) => {
      const isInside = at.x >= x && at.x < x + width && at.y >= y && at.y < y + height;
      return isInside && !clickThrough;
    });

  const mouse = {
    /** Moves in steps, like a hand. */
    async move(point: Point, steps = 1) {
      const { x, y } = at;
      for (let step = 1; step <= steps; step++) {
        const part = step / steps;
        await moveOne({ x: x + (point.x - x) * part, y: y + (point.y - y) * part });
      }
    },
    async press() {
      isPressed = true;
      await below?.page.mouse.down();
    },
    async lift() {
      isPressed = false;
      await below?.page.mouse.up();
    },
  };
  return mouse;
}
