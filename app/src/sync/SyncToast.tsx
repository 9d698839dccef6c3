import { useContext, useEffect, useState } from 'react';
import { useIdleImport } from '../services/useIdleImport';
import type { SyncToastDetail } from '../storage/reportLocalFailure';
import { AuthContext } from './account/useAuth';

/**
 * Shows what was synchronised or could not be saved. What happens before the message's code
 * is loaded is shown afterwards.
 */
export function SyncToast() {
  const [shown, show] = useState<{ detail: SyncToastDetail; at: number } | null>(null);
  const auth = useContext(AuthContext);
  const message = useIdleImport(() => import('./SyncMessage'));

  useEffect(() => {
    const hear = ({ detail, timeStamp: at }: WindowEventMap['nefo-sync-toast']) => {
      if (detail && /^(success|error|no_change|signed_out)$/.test(detail.kind))
        show({ detail, at });
    };
    window.addEventListener('nefo-sync-toast', hear);
    return () => window.removeEventListener('nefo-sync-toast', hear);
  }, []);

  const isOver = shown?.detail.kind === 'signed_out' && auth?.user;
  if (!shown || !message || isOver) return null;
  // With a new key, a repeated message is shown for its full time again.
  return <message.SyncMessage key={shown.at} detail={shown.detail} onClose={() => show(null)} />;
}
