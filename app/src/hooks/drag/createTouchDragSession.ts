import type { TaskDragPayload } from '../../records/task/taskDragPayload';
import { scrollsVertically } from '../scrollsVertically';
import { createTouchDragPreview } from './createTouchDragPreview';
import { TASK_DRAG_MIME } from './taskDragData';

/** Elements outside the task list on which a dragged task can be dropped. */
export const TASK_DROP_TARGETS = [
  '[data-calendar-date]',
  '[data-timeline-date]',
  ':is([data-calendar-date], [data-calendar-sidebar]) [data-schedule-payload]',
].join();
const EDGE = 40;
const SCROLL_STEP = 10;

let endRunning = () => {};

/**
 * Lets a finger drag a task, or a mouse where the browser's own drag and drop is not used. The
 * elements below get the events of a native drag. It also ends if window or pointer are lost, or
 * another drag begins. Each end fires `dragend` on the window.
 */
export function createTouchDragSession(
  payload: TaskDragPayload,
  text: string,
  element: HTMLElement | null,
) {
  endRunning();
  endRunning = end;
  const preview = createTouchDragPreview(element, text);
  const dataTransfer = {
    types: ['application/json', TASK_DRAG_MIME],
    getData: (type: string) => (type === 'application/json' ? JSON.stringify(payload) : ''),
    dropEffect: 'move',
  };
  const life = new AbortController();
  const { signal } = life;
  let point = { x: 0, y: 0 };
  let target: Element | null = null;
  let frame = 0;

  window.addEventListener('blur', end, { signal });
  window.addEventListener('pointercancel', end, { signal });
  document.addEventListener('visibilitychange', end, { signal });

  return {
    move(x: number, y: number) {
      if (signal.aborted) return;
      point = { x, y };
      preview.move(x, y);
      findTarget();
      frame ||= requestAnimationFrame(step);
    },
    /** Returns whether the task was dropped on a target. */
    drop(x = point.x, y = point.y): boolean {
      if (signal.aborted) return false;
      point = { x, y };
      findTarget();
      const taken = target !== null;
      send('drop', target);
      end();
      return taken;
    },
    cancel: end,
  };

  function step() {
    frame = requestAnimationFrame(step);
    // The element below a resting finger changes when a list scrolls or the calendar turns a page.
    findTarget();
    // The calendar scrolls by itself, but only over its days, which get the events of the drag.
    if (!target?.closest('[data-calendar-gesture-surface]')) scrollAtEdge(point);
  }

  function findTarget() {
    const former = target;
    target = document.elementFromPoint(point.x, point.y)?.closest(TASK_DROP_TARGETS) ?? null;
    if (target !== former) send('dragleave', former, target);
    send('dragover', target);
  }

  function send(type: string, to: Element | null, relatedTarget: Element | null = null) {
    const { x: clientX, y: clientY } = point;
    const init = { bubbles: true, cancelable: true, clientX, clientY, relatedTarget };
    to?.dispatchEvent(Object.assign(new MouseEvent(type, init), { dataTransfer }));
  }

  function end() {
    if (signal.aborted) return;
    life.abort();
    cancelAnimationFrame(frame);
    preview.remove();
    send('dragleave', target);
    window.dispatchEvent(new Event('dragend'));
  }
}

function scrollAtEdge({ x, y }: { x: number; y: number }) {
  const under = document.elementFromPoint(x, y);
  // The task list scrolls by itself.
  if (under?.closest('[data-braindump-list]')) return;
  for (let box = under; box; box = box.parentElement) {
    if (!scrollsVertically(box)) continue;
    const { top, bottom } = box.getBoundingClientRect();
    const before = box.scrollTop;
    box.scrollTop += scrollStep(y, top, bottom);
    if (box.scrollTop !== before) return;
  }
  window.scrollBy(0, scrollStep(y, 0, window.innerHeight));
}

function scrollStep(y: number, top: number, bottom: number): number {
  if (y <= top + EDGE) return -SCROLL_STEP;
  return y >= bottom - EDGE ? SCROLL_STEP : 0;
}
