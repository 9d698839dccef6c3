import { NOW } from '../moment';

export type Time = ReturnType<typeof createTime>;

type Timer = { at: number; run: () => void; isDropped: () => boolean };

/** Time for several devices in one process. It passes only when it is told to, and then at once. */
export function createTime() {
  let now = NOW.getTime();
  let timers: Timer[] = [];
  let working = 0;

  return {
    now: () => now,

    /** Returns a function that stops the timer. The timer never runs for a window that is closed by then. */
    startTimer(run: () => void, after = 0, isDropped = () => false) {
      const timer = { at: now + after, run, isDropped };
      timers.push(timer);
      return () => {
        timers = timers.filter((other) => other !== timer);
      };
    },

    /** Keeps time from passing during work that really takes some, such as the backend's. */
    async work<Result>(act: () => Promise<Result>): Promise<Result> {
      working++;
      return act().finally(() => working--);
    },

    async pass(milliseconds: number) {
      const end = now + milliseconds;
      for (;;) {
        await rest();
        timers = timers.filter(({ isDropped }) => !isDropped());
        const [next] = timers.toSorted((one, other) => one.at - other.at);
        if (!next || next.at > end) break;
        timers = timers.filter((timer) => timer !== next);
        now = Math.max(now, next.at);
        next.run();
      }
      now = end;
    },
  };

  /** Waits until all windows do nothing but wait for time to pass. */
  async function rest() {
    for (let quiet = 0; quiet < 4; quiet = working ? 0 : quiet + 1) await new Promise(setImmediate);
  }
}
