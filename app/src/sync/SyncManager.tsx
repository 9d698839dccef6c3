import { CloudOffIcon, HardDriveIcon } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { hasBackend } from '../services/hasBackend';
import { lazyWithRetry } from '../services/lazyWithRetry';
import { readSession } from '../services/storedSession';
import { useOnlineStatus } from '../services/useOnlineStatus';
import { reportLocalFailure } from '../storage/reportLocalFailure';
import { Button } from '../ui/Button';
import { ConfirmDialog } from '../ui/ConfirmDialog';
import { AccountStatus } from './AccountStatus';
import { SyncDecisionCard } from './SyncDecisionCard';
import { useSync } from './useSync';

/**
 * As high as the sign-in form, so that nothing below moves once the form is loaded. On a phone, the
 * form's title takes one line or two, depending on language and width. The room is enough for two. On
 * the narrowest phones, "Forgot password?" also needs a line of its own.
 */
const FORM_ROOM =
  'min-h-[502px] min-[360px]:min-h-[478px] sm:min-h-[458px] coarse:min-h-[546px] min-[360px]:coarse:min-h-[502px]';
/** As high as the account. */
const ACCOUNT_ROOM = <div className="h-42" />;

// Loaded only when it is shown, since the form needs the large client of the backend.
const AuthCard = lazyWithRetry(
  async () => ({ default: (await import('./account/AuthCard')).AuthCard }),
  'sign-in',
  null,
);

/** Shows the account and its sync, or why they can't go on. */
export function SyncManager() {
  const { t } = useTranslation();
  const {
    user,
    step,
    loading,
    pendingSyncDecision,
    pendingSyncDecisionReason,
    clearLocalSyncData,
  } = useSync();
  const isOnline = useOnlineStatus();
  const [isClearing, setClearing] = useState(false);

  if (pendingSyncDecision) {
    return <SyncDecisionCard isForeign={pendingSyncDecisionReason === 'foreign'} />;
  }
  if (!hasBackend()) {
    return <Status icon={<HardDriveIcon />}>{t('data.sync.localOnly')}</Status>;
  }
  const offline = !isOnline && (
    <Status icon={<CloudOffIcon />}>{t('data.sync.offlineLocal')}</Status>
  );
  if (user && step === 'active') return <AccountStatus user={user} obstacle={offline} />;
  if (offline) return offline;
  // Before the account's code is loaded, the step is `active` without a user.
  const isWaiting = step === 'active';
  if (isWaiting && readSession()) return ACCOUNT_ROOM;
  const form = <div className={FORM_ROOM}>{!isWaiting && <AuthCard />}</div>;
  // Here, the card shows the form for a new password. The button that clears this device doesn't belong to it.
  if (step === 'resetPassword') return form;
  return (
    <>
      {form}
      <div className="mx-auto mt-5 max-w-md border-line border-t pt-5 text-center">
        <Button
          look="plain"
          disabled={loading}
          className="w-full text-danger-ink!"
          onClick={() => setClearing(true)}
        >
          {t('data.sync.clearLocal')}
        </Button>
        <p className="mt-2 text-muted text-note">{t('data.sync.clearLocalHint')}</p>
      </div>
      <ConfirmDialog
        isOpen={isClearing}
        isDanger
        title={t('data.sync.clearLocal')}
        message={t('data.sync.clearLocalConfirm')}
        onCancel={() => setClearing(false)}
        onConfirm={() => {
          setClearing(false);
          clearLocalSyncData().catch(reportLocalFailure);
        }}
      />
    </>
  );
}

function Status({ icon, children }: { icon: ReactNode; children: ReactNode }) {
  return (
    <p
      role="status"
      className="flex items-center gap-3 rounded-inner bg-sunken p-4 text-muted text-note [&_svg]:size-5 [&_svg]:shrink-0"
    >
      {icon}
      {children}
    </p>
  );
}
