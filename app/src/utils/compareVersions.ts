/** 1 if `left` is newer, -1 if `right` is. Parts that are not numbers are ignored. */
export function compareVersions(left: string, right: string): number {
  const others = right.split('.');
  const differences = left
    .split('.')
    .slice(0, 3)
    .map((part, place) => Number(part) - Number(others[place]));
  return Math.sign(differences.find(Boolean) ?? 0);
}
