const HEARD_AFTER_MS = 1000;

/**
 * All windows notice the end of a run at once, but see each other's writes a little later. So they
 * act one after the other, and a window that did something holds the lock until the others can see
 * it.
 */
export async function takeTurn(act: () => boolean) {
  try {
    await navigator.locks.request('nefo-timer-end', async () => {
      if (act()) await new Promise((resolve) => setTimeout(resolve, HEARD_AFTER_MS));
    });
  } catch {
    // Browsers offer no locks to a page without encryption, or to one that may not use storage.
    act();
  }
}
