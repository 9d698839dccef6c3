import { type PointerEvent, useRef } from 'react';

/**
 * While a handle is held, it covers the whole window, since frames below the pointer would take its
 * events.
 */
export const handleClass = 'quiet absolute touch-none active:before:fixed active:before:inset-0';

/** Lets the user move or resize something by dragging a handle. */
export function useHandle(onMove: (pointer: { x: number; y: number }) => void) {
  const grip = useRef<{ x: number; y: number }>(null);
  return {
    /** `corner` is the point on the screen that follows the pointer. */
    hold(event: PointerEvent, corner: { x: number; y: number }) {
      if (event.button !== 0) return;
      event.preventDefault();
      event.currentTarget.setPointerCapture(event.pointerId);
      grip.current = { x: event.clientX - corner.x, y: event.clientY - corner.y };
    },
    handlers: {
      onPointerMove({ buttons, clientX, clientY }: PointerEvent) {
        // The button may have been released outside of the window.
        if (buttons === 0) grip.current = null;
        if (!grip.current) return;
        onMove({ x: clientX - grip.current.x, y: clientY - grip.current.y });
      },
      onLostPointerCapture() {
        grip.current = null;
      },
    },
  };
}
