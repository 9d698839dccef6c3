import { useEffect, useState } from 'react';
import { useIdleImport } from '../services/useIdleImport';
import type { SyncToastDetail } from '../storage/reportLocalFailure';

/** Hears from the start what was synchronised or could not be saved, and tells it once it can. */
export function SyncToast() {
  const [shown, show] = useState<{ detail: SyncToastDetail; at: number } | null>(null);
  const message = useIdleImport(() => import('./SyncMessage'));

  useEffect(() => {
    const hear = ({ detail, timeStamp: at }: WindowEventMap['nefo-sync-toast']) => {
      if (detail && /^(success|error|no_change)$/.test(detail.kind)) show({ detail, at });
    };
    window.addEventListener('nefo-sync-toast', hear);
    return () => window.removeEventListener('nefo-sync-toast', hear);
  }, []);

  if (!shown || !message) return null;
  // The same message again gets its full time again.
  return <message.SyncMessage key={shown.at} detail={shown.detail} onClose={() => show(null)} />;
}
