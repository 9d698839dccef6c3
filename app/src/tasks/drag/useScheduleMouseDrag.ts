import { type PointerEvent, useEffect } from 'react';
import { usePressToDrag } from '../../hooks/drag/usePressToDrag';
import { getScheduleDrag, SCHEDULE_CONTROLS } from './getScheduleDrag';

/**
 * Lets the mouse drag the rows of the calendar in widgets, where the browser's own drag is not
 * used. Returns the handler for `onPointerDownCapture` of the element around the rows.
 */
export function useScheduleMouseDrag(enabled: boolean) {
  const press = usePressToDrag();

  useEffect(() => {
    if (!enabled) press.cancel();
  }, [enabled, press]);

  return (event: PointerEvent) => {
    if (!enabled || event.pointerType !== 'mouse' || event.button !== 0) return;
    const start = getScheduleDrag(event.target as Element, `${SCHEDULE_CONTROLS}, a, select`);
    if (start) press.pull(event, { start });
  };
}
