import { useContext, useEffect, useState } from 'react';
import { useIdleImport } from '../services/useIdleImport';
import type { SyncToastDetail } from '../storage/reportLocalFailure';
import { AuthContext } from './account/useAuth';

/** Hears from the start what was synchronised or could not be saved, and tells it once it can. */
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
  // The same message again gets its full time again.
  return <message.SyncMessage key={shown.at} detail={shown.detail} onClose={() => show(null)} />;
}
