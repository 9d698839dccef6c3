type Time = string | number | null | undefined;

/**
 * The time for a change. It must be later than the known one even if the clock of the device that
 * set it is ahead, or else a merge would drop this change.
 */
export function stampAfter(known: Time, now: string = new Date().toISOString()): string {
  const time = typeof known === 'number' ? known : Date.parse(known ?? '');
  // The last time that a `Date` can hold.
  return time > Date.parse(now) ? new Date(Math.min(time + 1, 8.64e15)).toISOString() : now;
}
