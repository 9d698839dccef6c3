const PER_MINUTE = 120;

/** The share of every limit that a single caller may use up. */
export const CALLER_SHARE = 1 / 5;

/** Answers whether a site may be asked once more in this minute, and counts the request if so. */
export function createLimit() {
  let minute = 0;
  const asked = new Map<string, number>();

  return (site: string, caller: string | null): boolean => {
    const now = Math.floor(Date.now() / 60_000);
    if (now !== minute) asked.clear();
    minute = now;
    const limits = new Map([[site, PER_MINUTE]]);
    if (caller) limits.set(`${site} ${caller}`, PER_MINUTE * CALLER_SHARE);
    const timesAsked = (key: string) => asked.get(key) ?? 0;
    if ([...limits].some(([key, most]) => timesAsked(key) >= most)) return false;
    for (const key of limits.keys()) asked.set(key, timesAsked(key) + 1);
    return true;
  };
}
