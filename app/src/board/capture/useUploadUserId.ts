import { useContext } from 'react';
import { AuthContext } from '../../sync/account/useAuth';
import { DataSyncContext } from '../../sync/useSync';

/** Whose account takes pictures; nobody's while they stay on this device. */
export function useUploadUserId(): string | null {
  // A preview of one card has no account around it.
  const user = useContext(AuthContext)?.user;
  const { isSyncEnabled, pendingSyncDecision } = useContext(DataSyncContext) ?? {};
  // Until it is decided, the board may be another account's, which could not see the picture.
  return (isSyncEnabled && !pendingSyncDecision && user?.id) || null;
}
