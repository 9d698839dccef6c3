import { CloudAlertIcon, CloudCheckIcon, CloudOffIcon, RefreshCwIcon } from 'lucide-react';
import { useTranslation } from 'react-i18next';
import { useOnlineStatus } from '../../services/useOnlineStatus';
import { useSync } from '../../sync/useSync';
import { NavigationButton } from './NavigationButton';

type SyncStatusButtonProps = {
  /** Opens the dialog in which the user makes the decision that the sync waits for. */
  onDecide: () => void;
  className?: string;
};

/** Shows the result of the last sync, and starts the next one. Hidden without an account. */
export function SyncStatusButton({ onDecide, className = '' }: SyncStatusButtonProps) {
  const { t } = useTranslation();
  const { user, isSyncEnabled, isSyncing, pendingSyncDecision, hasFailed, syncNow } = useSync();
  const isOnline = useOnlineStatus();
  if (!user || !isSyncEnabled) return null;

  const [icon, title, tint] = hasFailed
    ? ([CloudAlertIcon, t('nav.sync.error'), 'text-danger'] as const)
    : isSyncing
      ? ([RefreshCwIcon, t('nav.sync.running'), 'text-blue-500'] as const)
      : pendingSyncDecision
        ? ([CloudAlertIcon, t('data.sync.conflict.title'), 'text-warning'] as const)
        : isOnline
          ? ([CloudCheckIcon, t('nav.sync.done'), 'text-success'] as const)
          : ([CloudOffIcon, t('data.sync.offlineLocal'), 'text-muted'] as const);
  return (
    <NavigationButton
      icon={icon}
      iconClassName={icon === RefreshCwIcon ? 'motion-safe:animate-spin' : ''}
      title={title}
      disabled={isSyncing}
      onClick={pendingSyncDecision ? onDecide : () => syncNow({ notify: true })}
      className={`${tint} ${className}`}
    />
  );
}
