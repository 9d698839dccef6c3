import { createTouchDragSession } from '../../hooks/drag/createTouchDragSession';
import { readTaskDragPayload } from '../../records/task/taskDragPayload';

export const SCHEDULE_CONTROLS =
  'button, input, textarea, [role=checkbox], [contenteditable]:not([contenteditable=false])';

/**
 * How to drag the calendar's row around a pressed element. Null where there is none, and on a
 * control inside it, which the press is meant for.
 */
export function getScheduleDrag(pressed: Element, controls = SCHEDULE_CONTROLS) {
  const row = pressed.closest<HTMLElement>('[data-schedule-payload]');
  const payload = readTaskDragPayload(row?.dataset.schedulePayload ?? '');
  if (!row || !payload || row.matches('[draggable=false]')) return null;
  // The row may be a button itself, and it lies in the larger button of its day.
  const control = pressed.closest(controls);
  if (control !== row && row.contains(control)) return null;
  const { scheduleText = '' } = row.dataset;
  return () => (row.isConnected ? createTouchDragSession(payload, scheduleText, row) : null);
}
