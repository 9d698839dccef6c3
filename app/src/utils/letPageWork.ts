/** Pauses a long calculation, so that the page can react to the user. */
export function letPageWork(): Promise<void> {
  return globalThis.scheduler?.yield?.() ?? new Promise((resolve) => setTimeout(resolve));
}
