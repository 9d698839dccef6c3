import { settings } from '../../services/settings';
import { clearRest } from '../../storage/formerUser';
import { syncStorage } from '../../storage/syncStorage';
import type { SyncHost } from '../known/syncTypes';
import { createSyncCheckpointStore } from '../receive/createSyncCheckpointStore';

type PageParts = Pick<
  SyncHost,
  'supabase' | 'userId' | 'isSyncEnabled' | 'dispatch' | 'indicatorMs'
>;

/** What a window of the application gives its engine. */
export const createPageHost = (parts: PageParts): SyncHost => ({
  ...parts,
  storage: syncStorage,
  locks: navigator.locks,
  crypto: globalThis.crypto,
  checkpoints: globalThis.indexedDB && createSyncCheckpointStore(),
  clearRest,
  now: () => Date.now(),
  isOnline: () => navigator.onLine,
  showToast(detail) {
    window.dispatchEvent(new CustomEvent('nefo-sync-toast', { detail }));
  },
  sendBeacon(request, accessToken) {
    const sending = fetch(`${settings.backendUrl}/rest/v1/rpc/patch_sync_data`, {
      method: 'POST',
      keepalive: true,
      headers: {
        'Content-Type': 'application/json',
        apikey: settings.backendKey ?? '',
        Authorization: `Bearer ${accessToken}`,
      },
      body: JSON.stringify(request),
    });
    // Browsers take no more than 64 KiB from a page that closes. What is left is sent at the next start.
    sending.catch(() => {});
  },
});
