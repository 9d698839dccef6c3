/** A way from one text to the other. Its last step is followed by what both have in common, from `start` to `end`. */
type Way = { start: number; end: number; shift: number; former?: Way };

/**
 * The places of the parts that two texts have in common, on the way with the fewest changes. To look for many more
 * changes than `most` would hold up a press, so the rest then counts as changed.
 */
export function findPairs(
  before: readonly string[],
  after: readonly string[],
  compare: (part: string, other: string) => boolean = Object.is,
  most = 400,
): [place: number, other: number][] {
  const isPair = (place: number, other: number) =>
    compare(before[place] as string, after[other] as string);
  const pairs: [number, number][] = [];
  let [end, otherEnd] = [before.length, after.length];
  while (end && otherEnd && isPair(end - 1, otherEnd - 1)) pairs.push([--end, --otherEnd]);

  const ways = new Map<number, Way>();
  let way: Way | undefined;
  search: for (let changes = 0; changes <= most; changes++) {
    for (let shift = -changes; shift <= changes; shift += 2) {
      const [removed, added] = [ways.get(shift - 1), ways.get(shift + 1)];
      const isAdded = added && !(removed && removed.end >= added.end);
      const former = isAdded ? added : removed;
      const start = former ? former.end + (isAdded ? 0 : 1) : 0;
      way = { start, end: start, shift, former };
      while (way.end < end && way.end - shift < otherEnd && isPair(way.end, way.end - shift))
        way.end++;
      ways.set(shift, way);
      if (way.end >= end && way.end - shift >= otherEnd) break search;
    }
  }
  for (; way; way = way.former) {
    for (let place = way.end - 1; place >= way.start; place--)
      pairs.push([place, place - way.shift]);
  }
  return pairs.reverse();
}
