import { useStickyState } from '../hooks/useStickyState';

/** Whether the user wants an account to carry the data along. */
export function useSync() {
  const [isSyncEnabled, setSyncEnabled] = useStickyState(true, 'nefo-sync-enabled');
  return {
    // True with the first account: until then a switch would promise what nobody does.
    canSync: false,
    isSyncEnabled,
    toggleSyncEnabled: () => setSyncEnabled(!isSyncEnabled),
  };
}

type DataSync = {
  /** Signed in, and switched on. */
  isSyncEnabled: boolean;
  isSyncing: boolean;
  error: { message?: string } | null;
  syncNow: (options?: { notify?: boolean }) => void;
};

/** Without an account everything stays on this device. */
const LOCAL_ONLY: DataSync = {
  isSyncEnabled: false,
  isSyncing: false,
  error: null,
  syncNow: () => {},
};

export const useDataSync = (): DataSync => LOCAL_ONLY;
