/** What one of many callers gets at most of all that the service asks. */
export const CALLER_SHARE = 1 / 5;

/** However many ask here, no site is asked more often than this. */
export function createLimit(perMinute = 120) {
  let minute = 0;
  const asked = new Map<string, number>();

  return (site: string, caller: string | null): boolean => {
    const now = Math.floor(Date.now() / 60_000);
    if (now !== minute) asked.clear();
    minute = now;
    const limits = new Map([[site, perMinute]]);
    if (caller) limits.set(`${site} ${caller}`, perMinute * CALLER_SHARE);
    const timesAsked = (key: string) => asked.get(key) ?? 0;
    if ([...limits].some(([key, most]) => timesAsked(key) >= most)) return false;
    for (const key of limits.keys()) asked.set(key, timesAsked(key) + 1);
    return true;
  };
}
