/** Converts a place on the page to the screen, since the test runner shrinks high pages. */
export function toScreen({ x, y }: { x: number; y: number }) {
  const scale = (window.frameElement?.getBoundingClientRect().width ?? innerWidth) / innerWidth;
  return { x: x * scale, y: y * scale };
}
