import type { Clock, ShellPage } from '../runtime/desktopRuntime';

const REST_AFTER_CRASH_MS = 10_000;

export function reloadAfterCrash(page: ShellPage, clock: Clock) {
  let lastCrash = Number.NEGATIVE_INFINITY;
  page.onCrash(() => {
    const now = clock.now();
    // One that crashes as it loads would do so for ever.
    if (now - lastCrash > REST_AFTER_CRASH_MS) page.reload();
    lastCrash = now;
  });
}
