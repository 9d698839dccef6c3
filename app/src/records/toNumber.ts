/**
 * Reads a number, even if it was stored as text. Objects give NaN, since `Number` would turn some into
 * numbers and fail for others.
 */
export const toNumber = (value: unknown): number =>
  typeof value === 'object' ? Number.NaN : Number(value);
