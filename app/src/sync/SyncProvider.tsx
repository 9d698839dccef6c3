import { memo, type ReactNode, useState, useSyncExternalStore } from 'react';
import { hasBackend } from '../services/hasBackend';
import { lazyWithRetry } from '../services/lazyWithRetry';
import { listenToSession, readSession } from '../services/storedSession';
import { useIdleImport } from '../services/useIdleImport';
import { listenToStorage, readText } from '../storage/storedText';
import { AuthContext, type AuthContextValue } from './account/useAuth';
import type { SyncStackProps } from './SyncStack';
import { DataSyncContext, type DataSyncContextValue } from './useSync';

// Without a backend, no account would answer the desktop application's settings, which would wait for ever.
if (!hasBackend() && window.desktopBridge) {
  window.tavrinManageCloudTaskApi = async () => ({ success: false, error: 'api_unavailable' });
}

const ForeignData = lazyWithRetry(
  async () => ({ default: (await import('./ForeignData')).ForeignData }),
  'foreign-data',
  null,
);

type SyncProviderProps = { children: ReactNode; testRef?: SyncStackProps['testRef'] };

/**
 * Gives every screen the account and its sync. Both are large and come after the first screen, which
 * neither waits for them nor starts anew when they are there.
 */
export function SyncProvider({ children, testRef }: SyncProviderProps) {
  const [{ auth, dataSync }, publish] = useState(WAITING);
  const isForeign = useSyncExternalStore(listenToOwner, isDataForeign);
  // The screens still hold the other account's data, so this page never shows them again.
  const [isShut, setShut] = useState(isForeign);
  if (isForeign && !isShut) setShut(true);
  return (
    <>
      {hasBackend() && <LateStack publish={publish} testRef={testRef} />}
      <AuthContext value={auth}>
        <DataSyncContext value={dataSync}>
          {isShut
            ? dataSync !== WAITING.dataSync && <ForeignData isAnswered={!isForeign} />
            : children}
        </DataSyncContext>
      </AuthContext>
    </>
  );
}

/** Whether this device holds the data of another account than the one of this tab. */
function isDataForeign(): boolean {
  const owner = readText('nefo-sync-owner');
  const user = owner === null ? undefined : readSession()?.user;
  return user !== undefined && user.id !== owner;
}

function listenToOwner(onChange: () => void) {
  const stops = [
    listenToSession(onChange),
    listenToStorage((key) => key === 'nefo-sync-owner' && onChange()),
  ];
  return () => {
    for (const stop of stops) stop();
  };
}

/** A memo, so that it doesn't render again because of the values that it publishes. */
const LateStack = memo(function LateStack(props: SyncStackProps) {
  const late = useIdleImport(() => import('./SyncStack'));
  return late && <late.SyncStack {...props} />;
});

/** The values until the account is loaded: neither a form nor an account can be shown yet. */
const WAITING = {
  auth: { user: null, loading: true, step: 'active' } as AuthContextValue,
  dataSync: { isSyncEnabled: true, isSyncing: false } as DataSyncContextValue,
};

export type SyncValues = typeof WAITING;
