import { useSyncExternalStore } from 'react';

/** False only if the browser is sure to be offline. True does not prove that there is a connection. */
export function useOnlineStatus(): boolean {
  return useSyncExternalStore(listenToConnection, () => navigator.onLine !== false);
}

function listenToConnection(onChange: () => void): () => void {
  window.addEventListener('online', onChange);
  window.addEventListener('offline', onChange);
  return () => {
    window.removeEventListener('online', onChange);
    window.removeEventListener('offline', onChange);
  };
}
