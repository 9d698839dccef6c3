/** So many links are asked about at a time. A board may get a hundred at once. */
const AT_ONCE = 6;

type Waiting = { start: () => void; isUrgent: () => boolean };
const waiting: Waiting[] = [];
let underway = 0;

/** Whoever is urgent when a place is free goes before all who came earlier. */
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
    // The next one takes over the place.
    if (next) next.start();
    else underway--;
  }
}
