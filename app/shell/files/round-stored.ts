/** Numbers in texts don't count. */
export const roundStored = (value: unknown): number | undefined =>
  Number.isFinite(value) ? Math.round(value as number) : undefined;
