import { getSeenBox } from '../../hooks/drag/getSeenBox';

const BAND = 72;
const STEP = 18;

/** Scrolls the list while a drag is near its upper or lower end. */
export function scrollListAtEdge(list: Element, x: number, y: number) {
  const { left, top, right, bottom } = getSeenBox(list);
  if (x < left || x > right || y < top || y > bottom) return;
  const step = y < top + BAND ? -STEP : y >= bottom - BAND ? STEP : 0;
  if (step) list.scrollBy({ top: step, behavior: 'instant' });
}
