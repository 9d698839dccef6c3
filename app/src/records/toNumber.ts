/** Reads a number that was stored as text, too. Lists and records are none, and some cannot even be asked. */
export const toNumber = (value: unknown): number =>
  typeof value === 'object' ? Number.NaN : Number(value);
