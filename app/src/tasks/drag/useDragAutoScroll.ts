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
 * While a dragged task is held near the left or right edge of the calendar, turns its pages. Near an
 * upper or lower edge, scrolls what lies under the pointer, also in the list beside the calendar.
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
      const under = document.elementFromPoint(point.x, point.y);
      const isOver = pane.contains(under);
      turnAtEdge(pane, isOver, now);
      const distance = (before ? Math.min(32, now - before) : 16) * PX_PER_MS;
      // A drag by touch scrolls the list beside the calendar by itself, and during a drag by mouse
      // the browser scrolls the page. Only the rest is done here.
      const region = isMouse ? pane.parentElement : pane;
      const isScrolled = region?.contains(under) && scrollAround(under, point.y, distance);
      if (isOver && !isScrolled && !isMouse) {
        window.scrollBy(0, stepAt(point.y, 0, innerHeight, distance));
      }
      before = now;
    }

    /**
     * Turns a page if the task is held at the left or right edge. `isOver` is false for a card that
     * lies covered below the maximised calendar, so only the visible calendar turns.
     */
    function turnAtEdge(pane: HTMLElement, isOver: boolean, now: number) {
      const { left, right } = getSeenBox(pane);
      const width = getTurningWidth(pane);
      const { x } = point;
      const direction = !isOver ? 0 : x <= left + width ? -1 : x >= right - width ? 1 : 0;
      if (direction !== edge) turnsAt = now + FIRST_PAGE_MS;
      else if (direction && now >= turnsAt) {
        turnPage(direction);
        turnsAt = now + NEXT_PAGE_MS;
      }
      edge = direction;
    }
  }, [paneRef]);
}

/**
 * How wide the edge is that turns a page. If days are narrow, the edge is narrower too, so that a
 * task can still be dropped on the outermost day.
 */
function getTurningWidth(pane: HTMLElement): number {
  const day = pane.querySelector<HTMLElement>('[data-calendar-date]')?.offsetWidth ?? ROOMY_DAY;
  return day < ROOMY_DAY ? day / 5 : EDGE;
}

/**
 * Scrolls the innermost box under the pointer that can still scroll in this direction. Answers
 * whether there is one.
 */
function scrollAround(element: Element | null, y: number, distance: number): boolean {
  for (let box = element; box && box !== document.body; box = box.parentElement) {
    if (!scrollsVertically(box)) continue;
    const { top, bottom } = getSeenBox(box);
    const before = box.scrollTop;
    box.scrollTop += stepAt(y, top, bottom, distance);
    if (box.scrollTop !== before) return true;
  }
  return false;
}

function stepAt(y: number, top: number, bottom: number, distance: number): number {
  return y <= top + EDGE ? -distance : y >= bottom - EDGE ? distance : 0;
}
