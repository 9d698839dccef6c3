/** How many items a cell lists: as many as fit under its date. */
export function getItemLimit(
  { width, height }: { width: number; height: number },
  rows: number,
  isWidgetMode: boolean,
): number {
  const fitting = Math.floor((height / rows - 52) / 28);
  if (isWidgetMode) return Math.min(5, Math.max(0, fitting));
  return width < 600 ? 2 : Math.min(5, Math.max(2, fitting));
}
