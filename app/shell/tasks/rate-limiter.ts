const RATE_LIMIT = { windowMs: 60_000, maxRequests: 60, burstMax: 10, burstWindowMs: 1000 };

/** Limits the requests of each sender. `now` must not be a clock that the user can change. */
export function createRateLimiter(now = () => performance.now()) {
  const requests = new Map<string, number[]>();

  return {
    /**
     * Null if the request may pass. A request over the limit of a minute still counts, one over the
     * limit of a second doesn't.
     */
    check(key: string): 'rate_limited_burst' | 'rate_limited' | null {
      const time = now();
      const within = (period: number) => (request: number) => time - request < period;
      const recent = (requests.get(key) ?? []).filter(within(RATE_LIMIT.windowMs));
      const burst = recent.filter(within(RATE_LIMIT.burstWindowMs));
      if (burst.length >= RATE_LIMIT.burstMax) return 'rate_limited_burst';
      requests.set(key, [...recent, time]);
      return recent.length >= RATE_LIMIT.maxRequests ? 'rate_limited' : null;
    },
    dispose: () => requests.clear(),
  };
}
