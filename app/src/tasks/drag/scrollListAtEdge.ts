const BAND = 72;
const STEP = 18;

/** Scrolls while a drag is near the upper or lower end of what is seen of the list. */
export function scrollListAtEdge(list: Element, x: number, y: number) {
  const frame = list.closest('.edge-module-content, .widget-shell') ?? list;
  const [box, around] = [list.getBoundingClientRect(), frame.getBoundingClientRect()];
  if (x < Math.max(box.left, around.left) || x > Math.min(box.right, around.right)) return;
  const fromTop = y - Math.max(box.top, around.top, 0);
  const fromBottom = Math.min(box.bottom, around.bottom, window.innerHeight) - y;
  if (fromTop < 0 || fromBottom < 0) return;
  const top = fromTop < BAND ? -STEP : fromBottom <= BAND ? STEP : 0;
  if (top) list.scrollBy({ top, behavior: 'instant' });
}
