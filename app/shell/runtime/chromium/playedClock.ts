import type { Clock, Stop } from '../desktopRuntime';

type Timer = { at: number; run: () => void; every?: number; handle?: NodeJS.Timeout };

/**
 * Follows the machine's time until `pass` moves it on. Pages go on in real time, so before each
 * step, `settle` waits for what they were asked: the shell would otherwise take them for hanging.
 */
export function createPlayedClock(settle: () => Promise<unknown>) {
  let ahead = 0;
  /** The moment at which `hold` has stopped the clock, or null while it runs. */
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

  /** Stops the clock: from now on, only `pass` moves it on. Answers a function that lets it run again. */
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
