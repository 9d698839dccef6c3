import { type PointerEvent, useRef } from 'react';
import { sendEdgeDockAction } from '../bridge/sendEdgeDockAction';

/** Nearer to the press it is a click. */
const DRAG_START_PX = 5;

type Press = { pointerId: number; x: number; y: number; hasStarted: boolean };

/**
 * Presses that may become a drag of the dock. The shell follows the pointer itself, since its windows
 * move along: the page only says when.
 */
export function useDockDrag(
  getDistance: (x: number, y: number) => number,
  start: (y: number) => void,
) {
  const press = useRef<Press | null>(null);
  /** The click that follows a drag is none. */
  const isClickSpent = useRef(false);

  function end(action: 'drag-end' | 'drag-cancel'): boolean {
    const ended = press.current;
    press.current = null;
    if (ended?.hasStarted) void sendEdgeDockAction({ action });
    return ended !== null;
  }

  return {
    press,
    isClickSpent,
    end,
    begin({ pointerId, screenX, screenY }: PointerEvent) {
      isClickSpent.current = false;
      press.current = { pointerId, x: screenX, y: screenY, hasStarted: false };
    },
    handlers: {
      onPointerMove(event: PointerEvent<HTMLElement>) {
        const held = press.current;
        if (held?.pointerId !== event.pointerId) return;
        // On the screen, because the window may still be growing under the pointer.
        const [x, y] = [event.screenX - held.x, event.screenY - held.y];
        if (!held.hasStarted) {
          if (getDistance(x, y) < DRAG_START_PX) return;
          held.hasStarted = true;
          isClickSpent.current = true;
          event.currentTarget.setPointerCapture(event.pointerId);
          start(y);
        }
        event.preventDefault();
        void sendEdgeDockAction({ action: 'drag-move' });
      },
      onPointerUp({ pointerId }: PointerEvent) {
        if (press.current?.pointerId === pointerId) end('drag-end');
      },
      onLostPointerCapture() {
        if (end('drag-end')) isClickSpent.current = true;
      },
      onPointerCancel() {
        if (end('drag-cancel')) isClickSpent.current = true;
      },
    },
  };
}
