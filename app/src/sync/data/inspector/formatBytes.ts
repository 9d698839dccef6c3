/**
 * Writes a size in the largest unit it fills, at most GB.
 */
const UNITS = ['B', 'KB', 'MB', 'GB'];

export function formatBytes(bytes: number): string {
  if (!bytes) return '0 B';
  // For 1536, log2 is about 10.58, so the power is 1 and the text "1.5 KB".
  const power = Math.min(Math.floor(Math.log2(bytes) / 10), UNITS.length - 1);
  return `${Number((bytes / 1024 ** power).toFixed(2))} ${UNITS[power]}`;
}
