/** Milliseconds of a stored time; what is missing or no date is older than everything. */
export function toTime(value: unknown): number {
  if (!value) return 0;
  return (typeof value === 'string' ? Date.parse(value) : Number(value)) || 0;
}
