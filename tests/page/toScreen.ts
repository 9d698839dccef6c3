/** The test runner shows a high page smaller than it is. */
export function toScreen({ x, y }: { x: number; y: number }) {
  const scale = (window.frameElement?.getBoundingClientRect().width ?? innerWidth) / innerWidth;
  return { x: x * scale, y: y * scale };
}
