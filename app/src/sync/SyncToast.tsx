import { useContext, useEffect, useState, useSyncExternalStore } from 'react';
import { useIdleImport } from '../services/useIdleImport';
import { forgetDamage, isDamageUntold } from '../storage/mendTexts';
import type { SyncToastDetail } from '../storage/reportLocalFailure';
import { listenToStorage } from '../storage/storedText';
import { AuthContext } from './account/useAuth';

/**
 * Shows what was synchronised or could not be saved. What happens before the message's code
 * is loaded is shown afterwards. While there is nothing else to say, it tells of damaged texts.
 */
export function SyncToast() {
  const [shown, show] = useState<{ detail: SyncToastDetail; at: number } | null>(null);
  const auth = useContext(AuthContext);
  const isDamaged = useSyncExternalStore(listenToStorage, isDamageUntold);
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
  if (!message) return null;
  if (!shown || isOver) {
    return isDamaged && <message.SyncMessage detail={{ kind: 'damaged' }} onClose={forgetDamage} />;
  }
  // With a new key, a repeated message is shown for its full time again.
  return <message.SyncMessage key={shown.at} detail={shown.detail} onClose={() => show(null)} />;
}
