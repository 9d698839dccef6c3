type TimelineEntry = {
  /** The number of the local calendar day. The next day has the next number. */
  day: number;
  date: Date | number | null;
};

const HIT_WIDTH = 44;
const SQUEEZED_DAYS = 14;

/**
 * Places the days with entries on a ruler that may span hours or decades. Long times without entries
 * are shortened, and days that are close to each other are pushed apart until each can be pressed.
 * Positions are in percent.
 */
export function layoutReferenceTimeline<Entry extends TimelineEntry>(
  entries: readonly Entry[],
  width = 320,
) {
  const contentWidth = Math.max(1, width);
  const sorted = [...entries].sort(
    (left, right) => left.day - right.day || Number(left.date) - Number(right.date),
  );
  const days = [...new Set(sorted.map(({ day }) => day))];
  const gaps = days.map((day, index) => day - (days[index - 1] ?? day));
  const isLong = sum(gaps) > 90;
  const isSqueezed = (gap: number) => isLong && gap > 30;
  const weights = gaps.map((gap) => (isSqueezed(gap) ? SQUEEZED_DAYS : gap));

  const spacing = Math.min(HIT_WIDTH, contentWidth / Math.max(1, days.length - 1));
  const mirror = (points: number[]) => points.map((point) => contentWidth - point).reverse();
  const pushedRight = pushApart(placeByWeight(weights, contentWidth), spacing);
  // Days that were pushed over the right end are pushed back.
  const points = mirror(pushApart(mirror(pushedRight), spacing));
  const toPercent = (point: number) => (point / contentWidth) * 100;

  const nodes = points.map((point, index) => ({
    entries: sorted.filter(({ day }) => day === days[index]),
    position: toPercent(point),
    hitWidth: Math.min(
      HIT_WIDTH,
      point - (points[index - 1] ?? Number.NEGATIVE_INFINITY),
      (points[index + 1] ?? Number.POSITIVE_INFINITY) - point,
    ),
  }));
  const breaks = points.flatMap((point, index) =>
    isSqueezed(gaps[index] ?? 0) ? toPercent((point + (points[index - 1] ?? 0)) / 2) : [],
  );
  return { nodes, breaks, contentWidth };
}

/** A single point is placed in the middle. */
function placeByWeight(weights: readonly number[], width: number): number[] {
  const total = sum(weights);
  let passed = 0;
  return weights.map((weight) => {
    passed += weight;
    return total ? (passed / total) * width : width / 2;
  });
}

function pushApart(points: readonly number[], spacing: number): number[] {
  let free = 0;
  return points.map((point) => {
    const placed = Math.max(point, free);
    free = placed + spacing;
    return placed;
  });
}

function sum(numbers: readonly number[]): number {
  return numbers.reduce((total, number) => total + number, 0);
}
