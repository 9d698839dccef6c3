import type { TouchEvent } from 'react';
import { usePressToDrag } from '../../hooks/drag/usePressToDrag';
import { getScheduleDrag } from './getScheduleDrag';

/**
 * Lets a finger pick up a row of the calendar by resting on it. Returns the handler for
 * `onTouchStartCapture` of the element around the rows.
 */
export function useScheduleTouchDrag() {
  const press = usePressToDrag();

  return (event: TouchEvent) => {
    const start = event.touches.length === 1 && getScheduleDrag(event.target as Element);
    if (start) press.hold(event, { delay: 350, slop: 8, start });
    else press.cancel();
  };
}
