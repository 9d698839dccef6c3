import { type PointerEvent, useRef } from 'react';
import { sendEdgeDockAction } from '../bridge/sendEdgeDockAction';

/** A press that moves less than this is a click. */
const DRAG_START_PX = 5;

type Press = { pointerId: number; x: number; y: number; hasStarted: boolean };

/**
 * Turns a press into a drag of the dock. The desktop application itself follows the pointer, since
 * its windows move along. The page only reports the start, each movement and the end.
 */
export function useDockDrag(
  getDistance: (x: number, y: number) => number,
  start: (y: number) => void,
) {
  const press = useRef<Press | null>(null);
  /** The browser fires a click after a drag, which must be ignored. */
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
        // Measured on the screen, as the window may still grow and move below the pointer.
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
