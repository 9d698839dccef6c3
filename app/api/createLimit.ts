/** However many ask here, no site is asked more often than this. */
export function createLimit(perMinute = 120) {
  let minute = 0;
  const asked = new Map<string, number>();

  return (site: string): boolean => {
    const now = Math.floor(Date.now() / 60_000);
    if (now !== minute) asked.clear();
    minute = now;
    const times = (asked.get(site) ?? 0) + 1;
    asked.set(site, times);
    return times <= perMinute;
  };
}
