/**
 * Runs `run` while no other window holds the lock of this name. The browser frees the lock of a window that closes.
 */
export async function holdLock(name: string, run: () => Promise<void>, options: LockOptions = {}) {
  // Pages without a secure origin have no locks and do without, since two windows rarely do this at once.
  if (!navigator.locks) return run();
  await navigator.locks.request(name, options, (lock) => (lock ? run() : undefined));
}
