import { listenToOtherWindows, listenToUserChanges } from '../../storage/userChanges';
import type { createSyncEngine } from './createSyncEngine';

/** Lets the engine hear what the user does in this window, and what others store. */
export function listenToPage({
  context: { markSyncKeyDirty },
  automatic,
}: ReturnType<typeof createSyncEngine>): () => void {
  const listening = new AbortController();
  const { signal } = listening;
  const act = (event: Event) => {
    if (event.isTrusted) void automatic.act();
  };

  signal.addEventListener('abort', listenToUserChanges(markSyncKeyDirty));
  const stopHearing = listenToOtherWindows((key) => {
    // A window that nobody sees leaves it to those that changed something.
    if (!document.hidden && !window.__TAVRIN_IDLE__) markSyncKeyDirty(key, true);
  });
  signal.addEventListener('abort', stopHearing);
  document.addEventListener(
    'visibilitychange',
    () => void (document.hidden ? automatic.hide() : automatic.show()),
    { signal },
  );
  window.addEventListener('pointerdown', act, { capture: true, signal });
  window.addEventListener('keydown', act, { capture: true, signal });
  window.addEventListener('online', () => void automatic.reconnect(), { signal });
  window.addEventListener('beforeunload', () => void automatic.close(), { signal });
  if (document.hidden) void automatic.hide();
  return () => listening.abort();
}
