import { createTouchDragSession } from '../../hooks/drag/createTouchDragSession';
import { readTaskDragPayload } from '../../records/task/taskDragPayload';

export const SCHEDULE_CONTROLS =
  'button, input, textarea, [role=checkbox], [contenteditable]:not([contenteditable=false])';

/**
 * Returns the function that starts a drag of the calendar row around a pressed element. Null if
 * there is no such row, or if the press is meant for a control in it.
 */
export function getScheduleDrag(pressed: Element, controls = SCHEDULE_CONTROLS) {
  const row = pressed.closest<HTMLElement>('[data-schedule-payload]');
  const payload = readTaskDragPayload(row?.dataset.schedulePayload ?? '');
  if (!row || !payload || row.matches('[draggable=false]')) return null;
  // The row may be a control itself, and it lies in the larger button of its day. So only a control
  // inside the row counts.
  const control = pressed.closest(controls);
  if (control !== row && row.contains(control)) return null;
  const { scheduleText = '' } = row.dataset;
  return () => (row.isConnected ? createTouchDragSession(payload, scheduleText, row) : null);
}
