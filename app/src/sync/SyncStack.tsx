import { useLayoutEffect } from 'react';
import { AuthProvider } from './account/AuthProvider';
import { useAuth } from './account/useAuth';
import { DataSyncProvider, type DataSyncProviderProps } from './DataSyncProvider';
import type { SyncValues } from './SyncProvider';
import { useDataSync } from './useSync';

export type SyncStackProps = Pick<DataSyncProviderProps, 'testRef'> & {
  publish: (values: SyncValues) => void;
};

/** Stands beside the screens, and hands them what it holds. */
export function SyncStack({ publish, testRef }: SyncStackProps) {
  return (
    <AuthProvider>
      <DataSyncProvider testRef={testRef}>
        <Publish publish={publish} />
      </DataSyncProvider>
    </AuthProvider>
  );
}

function Publish({ publish }: SyncStackProps) {
  const auth = useAuth();
  const dataSync = useDataSync();
  // Before the screen is painted: a field of the form must not miss a letter.
  useLayoutEffect(() => publish({ auth, dataSync }), [publish, auth, dataSync]);
  return null;
}
