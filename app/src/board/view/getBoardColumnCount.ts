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
