/**
 * How many columns of cards fit. Each needs 200 pixels, and the margins 48 in all. In the large view, only
 * a window below 768 pixels, such as a phone's, has a single column. Elsewhere the board is smaller: there
 * are at most two columns, and one on touch devices, where the buttons of the cards are larger.
 */
export function getBoardColumnCount(
  width = 1000,
  isFullscreen = false,
  isTouchDevice = false,
): number {
  const space = Number.isFinite(width) && width > 0 ? width : 1000;
  const columns = Math.max(1, Math.floor((space - 48) / 200));
  if (isFullscreen) return space < 768 ? 1 : columns;
  return isTouchDevice ? 1 : Math.min(columns, 2);
}
