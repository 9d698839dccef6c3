import { CloudAlertIcon, CloudCheckIcon, RefreshCwIcon } from 'lucide-react';
import { useTranslation } from 'react-i18next';
import { useSync } from '../../sync/useSync';
import { NavigationButton } from './NavigationButton';

/** Says how the last sync went, and starts the next. Without an account there is nothing to say. */
export function SyncStatusButton({ className = '' }: { className?: string }) {
  const { t } = useTranslation();
  const { user, isSyncEnabled, isSyncing, syncError, syncNow } = useSync();
  if (!user || !isSyncEnabled) return null;

  const [icon, title, tint] = syncError
    ? ([CloudAlertIcon, syncError.message || t('nav.sync.error'), 'text-danger'] as const)
    : isSyncing
      ? ([RefreshCwIcon, t('nav.sync.running'), 'text-blue-500'] as const)
      : ([CloudCheckIcon, t('nav.sync.done'), 'text-success'] as const);
  return (
    <NavigationButton
      icon={icon}
      iconClassName={icon === RefreshCwIcon ? 'motion-safe:animate-spin' : ''}
      title={title}
      disabled={isSyncing}
      onClick={() => syncNow({ notify: true })}
      className={`${tint} ${className}`}
    />
  );
}
