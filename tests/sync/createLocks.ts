/**
 * Hands out named, exclusive locks in the order in which they were requested. `request` queues an
 * entry and calls `release`, which drops the entries of closed windows and starts whatever can
 * start; the end of each `act` calls `release` again. `held` and `queue` are shared by all windows
 * of one `createLocks` call.
 */
type Waiting = { name: string; isClosed: () => boolean; start: () => void };

/** One device's locks. A window that closes gives up what it held, as in the browser. */
export function createLocks() {
  const held = new Map<string, Waiting>();
  let queue: Waiting[] = [];

  return {
    release,
    forWindow: (isClosed: () => boolean) => ({
      async request(
        name: string,
        { signal }: LockOptions,
        act: (lock: object) => Promise<unknown>,
      ): Promise<unknown> {
        signal?.throwIfAborted();
        const waiting: Waiting = { name, isClosed, start() {} };
        let cancel = () => {};
        await new Promise<void>((start, reject) => {
          waiting.start = start;
          cancel = () => {
            queue = queue.filter((other) => other !== waiting);
            reject(signal?.reason);
          };
          queue.push(waiting);
          signal?.addEventListener('abort', cancel);
          release();
        }).finally(() => signal?.removeEventListener('abort', cancel));
        try {
          return await act({ name });
        } finally {
          // A closed window's `act` may end after its lock has passed to another window, whose
          // entry must then stay.
          if (held.get(name) === waiting) held.delete(name);
          release();
        }
      },
    }),
  };

  function release() {
    for (const [name, { isClosed }] of held) if (isClosed()) held.delete(name);
    queue = queue.filter(({ isClosed }) => !isClosed());
    // With a, a and b queued and nothing held, the first a and b start. Reassigning `queue` leaves
    // the array of this loop intact.
    for (const waiting of queue) {
      if (held.has(waiting.name)) continue;
      held.set(waiting.name, waiting);
      queue = queue.filter((other) => other !== waiting);
      waiting.start();
    }
  }
}
