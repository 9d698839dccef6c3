import { type PointerEvent, useRef } from 'react';

/** While it is held, a handle lies under the whole window: frames would take the pointer for themselves. */
export const handleClass = 'quiet absolute touch-none active:before:fixed active:before:inset-0';

/** Lets a press on an element move something. */
export function useHandle(onMove: (pointer: { x: number; y: number }) => void) {
  const grip = useRef<{ x: number; y: number }>(null);
  return {
    /** `corner` is the place on the screen that shall follow the pointer. */
    hold(event: PointerEvent, corner: { x: number; y: number }) {
      if (event.button !== 0) return;
      event.preventDefault();
      event.currentTarget.setPointerCapture(event.pointerId);
      grip.current = { x: event.clientX - corner.x, y: event.clientY - corner.y };
    },
    handlers: {
      onPointerMove({ buttons, clientX, clientY }: PointerEvent) {
        // The button may have been let go of where nobody saw it.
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
