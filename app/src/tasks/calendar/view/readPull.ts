type Finger = Pick<Touch, 'identifier' | 'clientX' | 'clientY'>;

const SCROLL_PX = 8;
const PULL_PX = 6;
const PINCH_PX = 24;

/**
 * How far one or two fingers have moved sideways. `unclear` while it may still become another
 * gesture, `other` when the fingers scroll, zoom or are gone.
 */
export function readPull(
  starts: readonly Finger[],
  touches: Iterable<Finger>,
  isPulling: boolean,
): number | 'unclear' | 'other' {
  const fingers = starts.flatMap(
    ({ identifier }) => [...touches].find((touch) => touch.identifier === identifier) ?? [],
  );
  const ways = fingers.map(({ clientX, clientY }, index) => ({
    dx: clientX - (starts[index]?.clientX ?? 0),
    dy: clientY - (starts[index]?.clientY ?? 0),
  }));
  const [first, second] = ways;
  if (!first || fingers.length < starts.length) return 'other';

  const apart = getDistance(starts);
  if (Math.abs(getDistance(fingers) - apart) > Math.max(PINCH_PX, apart / 4)) return 'other';
  const distance = ways.reduce((sum, { dx }) => sum + dx, 0) / ways.length;
  if (isPulling) return distance;

  const { dx, dy } = first;
  if (!second && Math.abs(dy) > SCROLL_PX && Math.abs(dy) >= Math.abs(dx)) return 'other';
  const isTogether = !second || dx * second.dx > 0;
  const isSideways = ways.every(
    ({ dx, dy }) => Math.abs(dx) >= PULL_PX && Math.abs(dx) > 1.5 * Math.abs(dy),
  );
  return isTogether && isSideways ? distance : 'unclear';
}

/** The distance between two fingers, or 0 if there is only one. */
function getDistance([first, second]: readonly Finger[]): number {
  if (!first || !second) return 0;
  return Math.hypot(first.clientX - second.clientX, first.clientY - second.clientY);
}
