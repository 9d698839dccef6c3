import { getSeenBox } from '../../hooks/drag/getSeenBox';

const BAND = 72;
const STEP = 18;

/**
 * Scrolls the list while a drag is near its upper or lower end. If the dragged record can only be
 * dropped in the list (`isBound`), this also works from outside.
 */
export function scrollListAtEdge(list: Element, x: number, y: number, isBound: boolean) {
  const { left, top, right, bottom } = getSeenBox(list);
  const isOver = x >= left && x <= right && y >= top && y <= bottom;
  if (!isOver && !isBound) return;
  const step = y < top + BAND ? -STEP : y >= bottom - BAND ? STEP : 0;
  if (step) list.scrollBy({ top: step, behavior: 'instant' });
}
