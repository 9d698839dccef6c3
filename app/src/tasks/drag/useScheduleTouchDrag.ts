import type { TouchEvent } from 'react';
import { usePressToDrag } from '../../hooks/drag/usePressToDrag';
import { getScheduleDrag } from './getScheduleDrag';

/**
 * Lets a resting finger pick up the calendar's rows. The answer belongs on `onTouchStartCapture` of
 * the region that holds them.
 */
export function useScheduleTouchDrag() {
  const press = usePressToDrag();

  return (event: TouchEvent) => {
    const start = event.touches.length === 1 && getScheduleDrag(event.target as Element);
    if (start) press.hold(event, { delay: 350, slop: 8, start });
    else press.cancel();
  };
}
