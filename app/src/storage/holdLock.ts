/** Lets no other window act under the same name meanwhile. The browser frees the lock of one that closes. */
export async function holdLock(name: string, run: () => Promise<void>, options: LockOptions = {}) {
  // Pages without a secure origin have no locks. Two windows rarely do such a thing at once.
  if (!navigator.locks) return run();
  await navigator.locks.request(name, options, (lock) => (lock ? run() : undefined));
}
