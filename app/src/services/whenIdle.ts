/** Runs `work` when the page is idle. Safari has no function for that, so there it waits a little. */
export function whenIdle(work: () => void) {
  if ('requestIdleCallback' in window) requestIdleCallback(work, { timeout: 1500 });
  else setTimeout(work, 300);
}
