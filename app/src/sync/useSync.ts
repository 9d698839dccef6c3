import { createContext, type Dispatch, type SetStateAction, useContext } from 'react';
import { AuthContext, type AuthContextValue } from './account/useAuth';
import type { useSyncEngine } from './engine/useSyncEngine';
import type { PullOptions, PushOptions, SyncNowOptions } from './known/syncTypes';

type SyncEngine = ReturnType<typeof useSyncEngine>;

/** A button may pass its event in place of options. */
type Given<Options> = Options | { nativeEvent: unknown };

type SyncCommands = {
  /** Whether the user has switched sync on. */
  isSyncEnabled: boolean;
  setIsSyncEnabled: Dispatch<SetStateAction<boolean>>;
  toggleSyncEnabled: () => void;
  /** Sends the last changes, and answers within seconds whether the account has them all. */
  sendUnsent: () => Promise<boolean>;
  pushToCloud: (options?: Given<PushOptions>) => ReturnType<SyncEngine['push']>;
  pullFromCloud: (options?: Given<PullOptions>) => ReturnType<SyncEngine['pull']>;
  pullFromCloudReadOnly: (options?: Given<PullOptions>) => ReturnType<SyncEngine['pull']>;
  /** Answers whether the sync succeeded. */
  syncNow: (options?: Given<SyncNowOptions>) => Promise<boolean>;
  /** Whether the last sync failed, or changes of this device cannot be sent. */
  hasFailed: boolean;
};

export type DataSyncContextValue = Omit<SyncEngine, keyof SyncCommands> & SyncCommands;

export const DataSyncContext = createContext<DataSyncContextValue | null>(null);

export function useDataSync(): DataSyncContextValue {
  const value = useContext(DataSyncContext);
  if (!value) throw new Error('useDataSync must be used within a DataSyncProvider');
  return value;
}

/** The account and the sync of its data. */
export function useSync(): AuthContextValue & DataSyncContextValue {
  const auth = useContext(AuthContext);
  const dataSync = useContext(DataSyncContext);
  if (!auth || !dataSync) throw new Error('useSync must be used within a SyncProvider');
  return { ...auth, ...dataSync };
}
