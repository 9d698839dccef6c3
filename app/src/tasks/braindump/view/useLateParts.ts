import { type DragEvent, type PointerEvent, type TouchEvent, useRef, useState } from 'react';
import { useIdleImport } from '../../../services/useIdleImport';

/** A press on the list that came before its drags had loaded, and is still held. */
export type HeldPress = PointerEvent | TouchEvent;

/**
 * What the first screen can do without: it loads when the page is idle, or as soon as somebody
 * points at the list or writes in it.
 */
export function useLateParts() {
  const [isUsed, setUsed] = useState(false);
  const wake = () => setUsed(true);
  const referencePicker = useIdleImport(() => import('../ReferencePicker'), isUsed);
  const taskListDrags = useIdleImport(() => import('../TaskListDrags'), isUsed);

  const heldPress = useRef<HeldPress>(null);
  const hold = (event: HeldPress) => {
    // React takes the list off its event once that has been heard.
    heldPress.current = { ...event };
    const letGo = () => {
      heldPress.current = null;
    };
    window.addEventListener('pointerup', letGo, { once: true, capture: true });
    window.addEventListener('pointercancel', letGo, { once: true, capture: true });
  };

  return {
    referencePicker,
    taskListDrags,
    heldPress,
    wakeProps: { onPointerOver: wake, onKeyDown: wake },
    /** For the list, until its drags are there. */
    heldProps: {
      onPointerDown: hold,
      onTouchStart: hold,
      onDragStart(event: DragEvent) {
        // No place would take what the browser drags by itself, except a selected text.
        if ((event.target as HTMLElement).draggable) event.preventDefault();
      },
    },
  };
}
