type Time = string | number | null | undefined;

/**
 * The clock of another device may be ahead. What is done here follows what came from there, and has to be
 * the later one in every merge.
 */
export function stampAfter(known: Time, now: string = new Date().toISOString()): string {
  const time = typeof known === 'number' ? known : Date.parse(known ?? '');
  // No date is later than the last one.
  return time > Date.parse(now) ? new Date(Math.min(time + 1, 8.64e15)).toISOString() : now;
}
