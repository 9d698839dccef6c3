import { clamp } from '../../src/utils/clamp';
import type { Clock, ShellWindow } from '../runtime/desktopRuntime';

const STEADY_MS = 10_000;
const SHORTEST_REST_MS = 1000;
const LONGEST_REST_MS = 60_000;

/**
 * Loads a crashed page again. If it crashes soon after that, the pause before the next try gets
 * longer each time.
 */
export function reloadAfterCrash({ page, isDestroyed }: ShellWindow, clock: Clock) {
  let loadedAt = Number.NEGATIVE_INFINITY;
  let rest = 0;
  page.onCrash(() => {
    const isSteady = clock.now() - loadedAt > STEADY_MS;
    rest = isSteady ? 0 : clamp(2 * rest, SHORTEST_REST_MS, LONGEST_REST_MS);
    clock.after(rest, () => {
      if (isDestroyed()) return;
      loadedAt = clock.now();
      page.reload();
    });
  });
}
