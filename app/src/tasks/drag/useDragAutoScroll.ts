import { type RefObject, useEffect, useEffectEvent } from 'react';
import { getSeenBox } from '../../hooks/drag/getSeenBox';
import { TASK_DRAG_MIME } from '../../hooks/drag/taskDragData';
import { scrollsVertically } from '../../hooks/scrollsVertically';

const EDGE = 36;
const ROOMY_DAY = 100;
const FIRST_PAGE_MS = 450;
const NEXT_PAGE_MS = 650;
const PX_PER_MS = 0.45;

/**
 * While a task is held near an edge of the calendar, turns its pages sideways and scrolls what lies
 * under the pointer up or down, there and in the list beside it.
 */
export function useDragAutoScroll(
  paneRef: RefObject<HTMLElement | null>,
  onEdgeStep: (direction: -1 | 1) => void,
) {
  const turnPage = useEffectEvent(onEdgeStep);

  useEffect(() => {
    const life = new AbortController();
    const { signal } = life;
    let point = { x: 0, y: 0 };
    let isMouse = true;
    let frame = 0;
    let before = 0;
    let edge = 0;
    let turnsAt = 0;

    const listen = <Type extends keyof WindowEventMap>(
      type: Type,
      react: (event: WindowEventMap[Type]) => void,
    ) => window.addEventListener(type, react, { signal, capture: true });
    listen('dragover', ({ dataTransfer, clientX, clientY, isTrusted }) => {
      if (!dataTransfer?.types.includes(TASK_DRAG_MIME)) return;
      point = { x: clientX, y: clientY };
      isMouse = isTrusted;
      frame ||= requestAnimationFrame(step);
    });
    listen('drop', stop);
    listen('dragend', stop);
    listen('dragleave', (event) => event.relatedTarget || stop());
    window.addEventListener('blur', stop, { signal });
    return () => {
      life.abort();
      stop();
    };

    function stop() {
      cancelAnimationFrame(frame);
      frame = before = edge = 0;
    }

    function step(now: number) {
      const pane = paneRef.current;
      if (!pane) return stop();
      frame = requestAnimationFrame(step);
      turnAtEdge(pane, now);
      const under = document.elementFromPoint(point.x, point.y);
      const elapsed = before ? Math.min(32, now - before) : 16;
      // A touch drag itself scrolls what lies beside the pane.
      const region = isMouse ? pane.parentElement : pane;
      if (region?.contains(under)) scrollAround(under, point.y, elapsed * PX_PER_MS);
      before = now;
    }

    function turnAtEdge(pane: HTMLElement, now: number) {
      const { left, top, right, bottom } = getSeenBox(pane);
      const width = getTurningWidth(pane);
      const { x, y } = point;
      const isInside = x >= left && x <= right && y >= top && y <= bottom;
      const direction = !isInside ? 0 : x <= left + width ? -1 : x >= right - width ? 1 : 0;
      if (direction !== edge) turnsAt = now + FIRST_PAGE_MS;
      else if (direction && now >= turnsAt) {
        turnPage(direction);
        turnsAt = now + NEXT_PAGE_MS;
      }
      edge = direction;
    }
  }, [paneRef]);
}

/** Of a narrow day at the edge, most is left to drop the task on. */
function getTurningWidth(pane: HTMLElement): number {
  const day = pane.querySelector<HTMLElement>('[data-calendar-date]')?.offsetWidth ?? ROOMY_DAY;
  return day < ROOMY_DAY ? day / 5 : EDGE;
}

/** Scrolls the innermost box that can still go where the pointer leads. */
function scrollAround(element: Element | null, y: number, distance: number) {
  for (let box = element; box && box !== document.body; box = box.parentElement) {
    if (!scrollsVertically(box)) continue;
    const { top, bottom } = getSeenBox(box);
    const before = box.scrollTop;
    box.scrollTop += y <= top + EDGE ? -distance : y >= bottom - EDGE ? distance : 0;
    if (box.scrollTop !== before) return;
  }
}
