import type { Clock, Stop } from '../runtime/desktopRuntime';

/** The names of the dock's timers. Each runs at most once: starting it again restarts it. */
type DockTimer =
  | 'proximityTimer'
  | 'warmTimer'
  | 'locationTimer'
  | 'moveTimer'
  | 'blurTimer'
  | 'hoverTimer'
  | 'hoverPreviewTimer'
  | 'closeTimer'
  | 'railAnimation'
  | 'islandAnimation'
  | 'receiverTimer'
  | 'dragPanelTimer'
  | 'dragSettleTimer'
  | 'focusCommandTimer'
  | 'boardMediaTimer';

export type DockTimers = ReturnType<typeof createDockTimers>;

export function createDockTimers(clock: Clock) {
  const running = new Map<DockTimer, Stop>();
  let hasEnded = false;

  function cancel(...names: DockTimer[]) {
    for (const name of names) {
      running.get(name)?.();
      running.delete(name);
    }
  }

  return {
    after(name: DockTimer, milliseconds: number, run: () => void) {
      cancel(name);
      if (hasEnded) return;
      const stop = clock.after(milliseconds, () => {
        running.delete(name);
        run();
      });
      running.set(name, stop);
    },
    every(name: DockTimer, milliseconds: number, run: () => void) {
      cancel(name);
      if (!hasEnded) running.set(name, clock.every(milliseconds, run));
    },
    cancel,
    /**
     * Stops all timers for good. Windows that close afterwards still send events, which must not
     * start new ones.
     */
    end() {
      hasEnded = true;
      cancel(...running.keys());
    },
    isRunning: (name: DockTimer): boolean => running.has(name),
  };
}
