import { useSyncExternalStore } from 'react';

/** False while the browser is sure to be offline; nobody knows that it is online. */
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
