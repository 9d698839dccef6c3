import type { Clock, Stop } from '../desktopRuntime';

type Timer = { at: number; run: () => void; every?: number; handle?: NodeJS.Timeout };

/**
 * The machine's time, until `pass` moves it on. Pages still take their own time, so `settle` waits for
 * what they have been asked, or the shell would think that they hang.
 */
export function createPlayedClock(settle: () => Promise<unknown>) {
  let ahead = 0;
  /** When the machine's time has stopped to count. */
  let heldAt: number | null = null;
  const timers = new Set<Timer>();
  const now = () => (heldAt ?? Date.now()) + ahead;

  const clock: Clock = {
    now,
    after: (milliseconds, run) => start({ at: now() + milliseconds, run }),
    every: (milliseconds, run) => start({ at: now() + milliseconds, run, every: milliseconds }),
  };

  function start(timer: Timer) {
    timers.add(timer);
    wait(timer);
    return () => stop(timer);
  }

  function wait(timer: Timer) {
    clearTimeout(timer.handle);
    if (heldAt === null) timer.handle = setTimeout(ring, timer.at - now(), timer);
  }

  function stop(timer: Timer) {
    clearTimeout(timer.handle);
    timers.delete(timer);
  }

  function ring(timer: Timer) {
    if (timer.every) {
      timer.at += timer.every;
      wait(timer);
    } else {
      stop(timer);
    }
    timer.run();
  }

  /** Runs every timer that is due on the way, each at its own time. */
  async function pass(milliseconds: number) {
    const end = now() + milliseconds;
    for (;;) {
      await settle();
      const next = [...timers].sort((left, right) => left.at - right.at)[0];
      if (!next || next.at > end) break;
      ahead += Math.max(0, next.at - now());
      ring(next);
    }
    ahead += Math.max(0, end - now());
    for (const timer of timers) wait(timer);
  }

  /** From now on, only `pass` moves the time on. Answers what lets it go by itself again. */
  function hold(): Stop {
    heldAt = Date.now();
    timers.forEach(wait);
    return () => {
      ahead = now() - Date.now();
      heldAt = null;
      timers.forEach(wait);
    };
  }

  const stopAll = () => timers.forEach(stop);

  return { clock, getAhead: () => ahead, pass, hold, stopAll };
}
