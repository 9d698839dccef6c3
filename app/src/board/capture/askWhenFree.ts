/** How many links are looked up at a time. A board may get a hundred new ones at once. */
const AT_ONCE = 6;

type Waiting = { start: () => void; isUrgent: () => boolean };
const waiting: Waiting[] = [];
let underway = 0;

/**
 * Calls `ask` as soon as there is room for another request. One that is urgent at that moment goes
 * before all that came earlier.
 */
export async function askWhenFree<Answer>(
  isUrgent: () => boolean,
  ask: () => Promise<Answer>,
): Promise<Answer> {
  if (underway < AT_ONCE) underway++;
  else await new Promise<void>((start) => waiting.push({ start, isUrgent }));
  try {
    return await ask();
  } finally {
    const urgent = waiting.findIndex(({ isUrgent }) => isUrgent());
    const [next] = waiting.splice(Math.max(0, urgent), 1);
    // The next request takes the place of this one, so their number stays the same.
    if (next) next.start();
    else underway--;
  }
}
