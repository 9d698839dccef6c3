/** The visible part of an element, within the window and the frame of a widget or the dock. */
export function getSeenBox(element: Element) {
  const box = element.getBoundingClientRect();
  const frame = element.closest('.edge-module-content, .widget-shell')?.getBoundingClientRect();
  return {
    left: Math.max(0, box.left, frame?.left ?? 0),
    top: Math.max(0, box.top, frame?.top ?? 0),
    right: Math.min(innerWidth, box.right, frame?.right ?? innerWidth),
    bottom: Math.min(innerHeight, box.bottom, frame?.bottom ?? innerHeight),
  };
}
