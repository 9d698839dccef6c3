/** 1 when the left one is newer, -1 when the right one is. A part that is no number decides nothing. */
export function compareVersions(left: string, right: string): number {
  const others = right.split('.');
  const differences = left
    .split('.')
    .slice(0, 3)
    .map((part, place) => Number(part) - Number(others[place]));
  return Math.sign(differences.find(Boolean) ?? 0);
}
