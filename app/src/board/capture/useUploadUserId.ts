import { useContext } from 'react';
import { AuthContext } from '../../sync/account/useAuth';
import { DataSyncContext } from '../../sync/useSync';

/** The user to whose account pictures are uploaded; null while they are stored in their cards. */
export function useUploadUserId(): string | null {
  // The preview of a card has no account around it.
  const user = useContext(AuthContext)?.user;
  const { isSyncEnabled, pendingSyncDecision } = useContext(DataSyncContext) ?? {};
  // Until the user has decided about the sync, the cards may belong to another account, which could
  // not show the picture.
  return (isSyncEnabled && !pendingSyncDecision && user?.id) || null;
}
