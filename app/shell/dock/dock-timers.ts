import type { Clock, Stop } from '../runtime/desktopRuntime';

/** Everything that the dock waits for. Each exists once, and starting it again starts it anew. */
export type DockTimer =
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
    /** Nothing starts any more: windows that close still tell of it. */
    end() {
      hasEnded = true;
      cancel(...running.keys());
    },
    isRunning: (name: DockTimer): boolean => running.has(name),
  };
}
