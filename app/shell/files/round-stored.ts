/** Undefined for anything that is no number, also for a text with digits. */
export const roundStored = (value: unknown): number | undefined =>
  Number.isFinite(value) ? Math.round(value as number) : undefined;
