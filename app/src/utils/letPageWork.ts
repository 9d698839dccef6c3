/** Lets the page answer its user before a long piece of work goes on. */
export function letPageWork(): Promise<void> {
  return globalThis.scheduler?.yield?.() ?? new Promise((resolve) => setTimeout(resolve));
}
