import { useLayoutEffect } from 'react';
import { AuthProvider } from './account/AuthProvider';
import { useAuth } from './account/useAuth';
import { DataSyncProvider, type DataSyncProviderProps } from './DataSyncProvider';
import type { SyncValues } from './SyncProvider';
import { useDataSync } from './useSync';

export type SyncStackProps = Pick<DataSyncProviderProps, 'testRef'> & {
  publish: (values: SyncValues) => void;
};

/** Holds account and sync beside the screens, and publishes their values to them. */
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
  // The screens get the values before the next paint, so that no field of the form loses a letter.
  useLayoutEffect(() => publish({ auth, dataSync }), [publish, auth, dataSync]);
  return null;
}
