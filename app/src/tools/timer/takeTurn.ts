const HEARD_AFTER_MS = 1000;

/**
 * Windows notice the end of a run in the same moment, but hear of each other's writes a little
 * later. So one after the other acts, and who did something lets the others hear of it first.
 */
export async function takeTurn(act: () => boolean) {
  try {
    await navigator.locks.request('nefo-timer-end', async () => {
      if (act()) await new Promise((resolve) => setTimeout(resolve, HEARD_AFTER_MS));
    });
  } catch {
    // A page without a secure origin, or cut off from storage, has no locks.
    act();
  }
}
