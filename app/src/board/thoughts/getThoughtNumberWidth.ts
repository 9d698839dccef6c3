/** Room for the number of a thought among all of them, such as 12/12, in pixels. */
export function getThoughtNumberWidth(count: string | number): number {
  const characters = 2 * String(count).length + 1;
  return Math.max(44, characters * 7 + 16);
}
