import { type DragEvent, type PointerEvent, type TouchEvent, useRef, useState } from 'react';
import { useIdleImport } from '../../../services/useIdleImport';

/** A press on the list that began before the code of the drags had loaded, and still lasts. */
type HeldPress = PointerEvent | TouchEvent;

/**
 * Loads the reference picker and the drags, which the first screen does not need. They load when
 * the page is idle, or as soon as the user points at the list or types in it.
 */
export function useLateParts() {
  const [isUsed, setUsed] = useState(false);
  const wake = () => setUsed(true);
  const referencePicker = useIdleImport(() => import('../ReferencePicker'), isUsed);
  const taskListDrags = useIdleImport(() => import('../TaskListDrags'), isUsed);

  const heldPress = useRef<HeldPress>(null);
  const hold = (event: HeldPress) => {
    // Copied, because React clears `currentTarget` after the event.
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
    /** Handlers for the list until the code of its drags has loaded. */
    heldProps: {
      onPointerDown: hold,
      onTouchStart: hold,
      onDragStart(event: DragEvent) {
        // Stops the browser's own drag of a note, which could not be dropped anywhere. A selected
        // text can still be dragged.
        if ((event.target as HTMLElement).draggable) event.preventDefault();
      },
    },
  };
}
