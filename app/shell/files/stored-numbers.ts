/** Numbers in texts don't count. */
export const roundStored = (value: unknown): number | undefined =>
  Number.isFinite(value) ? Math.round(value as number) : undefined;

/**
 * If the limits cross, `least` wins: `clamp(5, 10, 3)` gives 10.
 */
export const clamp = (value: number, least: number, most: number): number =>
  Math.max(least, Math.min(most, value));
