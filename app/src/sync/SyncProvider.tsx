import { memo, type ReactNode, useState } from 'react';
import { hasBackend } from '../services/hasBackend';
import { useIdleImport } from '../services/useIdleImport';
import { AuthContext, type AuthContextValue } from './account/useAuth';
import type { SyncStackProps } from './SyncStack';
import { DataSyncContext, type DataSyncContextValue } from './useSync';

// The desktop application's settings would wait for ever for an account that cannot come.
if (!hasBackend() && window.desktopBridge) {
  window.tavrinManageCloudTaskApi = async () => ({ success: false, error: 'api_unavailable' });
}

type SyncProviderProps = { children: ReactNode; testRef?: SyncStackProps['testRef'] };

/**
 * Gives every screen the account and its sync. Both are large and come after the first screen, which
 * neither waits for them nor starts anew when they are there.
 */
export function SyncProvider({ children, testRef }: SyncProviderProps) {
  const [{ auth, dataSync }, publish] = useState(WAITING);
  return (
    <>
      {hasBackend() && <LateStack publish={publish} testRef={testRef} />}
      <AuthContext value={auth}>
        <DataSyncContext value={dataSync}>{children}</DataSyncContext>
      </AuthContext>
    </>
  );
}

/** It does not render for what it publishes itself. */
const LateStack = memo(function LateStack(props: SyncStackProps) {
  const late = useIdleImport(() => import('./SyncStack'));
  return late && <late.SyncStack {...props} />;
});

/** Until one knows who is signed in, there is neither a form nor an account to show. */
const WAITING = {
  auth: { user: null, loading: true, step: 'active' } as AuthContextValue,
  dataSync: { isSyncEnabled: true, isSyncing: false } as DataSyncContextValue,
};

export type SyncValues = typeof WAITING;
