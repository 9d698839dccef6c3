import { type PointerEvent, useEffect } from 'react';
import { usePressToDrag } from '../../hooks/drag/usePressToDrag';
import { getScheduleDrag, SCHEDULE_CONTROLS } from './getScheduleDrag';

/**
 * Lets the mouse drag the calendar's rows where the browser's own drag is not used. The answer
 * belongs on `onPointerDownCapture` of the region that holds them.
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
