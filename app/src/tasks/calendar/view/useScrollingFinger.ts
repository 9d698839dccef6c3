import { type DragEvent, type MouseEvent, type PointerEvent, type TouchEvent, useRef } from 'react';

const SLOP = 8;

/** Keeps a finger that scrolls a list from opening rows, and from starting the browser's own drag. */
export function useScrollingFinger() {
  const finger = useRef<{ x: number; y: number; isMoved: boolean }>(null);
  const forget = () => {
    finger.current = null;
  };

  return {
    onTouchStart({ touches }: TouchEvent) {
      const { clientX: x, clientY: y } = touches[0] as Touch;
      finger.current = { x, y, isMoved: false };
    },
    onTouchMove({ touches }: TouchEvent) {
      const { clientX, clientY } = touches[0] as Touch;
      const { current } = finger;
      if (!current || Math.hypot(clientX - current.x, clientY - current.y) <= SLOP) return;
      current.isMoved = true;
    },
    onTouchCancel() {
      if (finger.current) finger.current.isMoved = true;
    },
    // A press of the mouse or a key always counts, even after a finger has scrolled.
    onPointerDown({ pointerType }: PointerEvent) {
      if (pointerType === 'mouse') forget();
    },
    onKeyDownCapture: forget,
    onClickCapture(event: MouseEvent) {
      if (!finger.current?.isMoved) return;
      event.preventDefault();
      event.stopPropagation();
    },
    onDragStartCapture(event: DragEvent) {
      if (finger.current) event.preventDefault();
    },
  };
}
