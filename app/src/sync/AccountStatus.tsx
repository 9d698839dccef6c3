/*
 * Shows two cards for a signed-in user: the account with its way out, and the state of the sync
 * with its switch. What it shows of the sync comes from useSync, and the clicks go back there as
 * commands. An obstacle takes the place of the second card and hides the note that the account is
 * connected, while the button to sign out stays. Signing out first tries to send what is unsent,
 * and a dialog steps in when that fails.
 */
import { ArrowDownIcon, ArrowUpIcon, LoaderCircleIcon, LogOutIcon } from 'lucide-react';
import { type ReactNode, useState, useTransition } from 'react';
import { useTranslation } from 'react-i18next';
import { ConfirmDialog } from '../ui/ConfirmDialog';
import { ModuleHeaderButton } from '../ui/ModuleHeaderButton';
import { formatSyncRelativeTime } from './formatSyncRelativeTime';
import { useSync } from './useSync';

type AccountStatusProps = {
  user: { email?: string };
  /** Says why nothing can be sent just now. Signing out is possible all the same. */
  obstacle?: ReactNode;
};

/** Shows who is signed in, and whether this device's data is synchronised. */
export function AccountStatus({ user, obstacle }: AccountStatusProps) {
  const { t, i18n } = useTranslation();
  const {
    isSyncing,
    syncActivity,
    lastSync,
    failedSince,
    isSyncEnabled,
    toggleSyncEnabled,
    sendUnsent,
    handleLogout,
  } = useSync();
  const [isAsking, ask] = useState(false);
  const [isLeaving, leave] = useTransition();
  // Without a running sync, whatever syncActivity says is ignored, so both arrows stay grey and no
  // activity is named.
  const activity = isSyncing ? syncActivity : 'idle';
  // Signs out directly only if everything could be sent. Otherwise the dialog opens, and its
  // confirmation signs out without another try. The transition lasts until the awaited work has
  // ended, which keeps the button disabled and stops a second click from starting the same again.
  const logOut = () =>
    leave(async () => {
      if (await sendUnsent()) await handleLogout();
      else ask(true);
    });
  const email = user.email ?? '';
  const [initial = ''] = email.toUpperCase();

  return (
    <div className="flex flex-col gap-3">
      <section className={CARD}>
        <span className="grid size-11 shrink-0 place-items-center rounded-full bg-clay-soft font-semibold text-clay-ink text-lg">
          {initial}
        </span>
        <div className="min-w-0 flex-1">
          <p className="truncate font-semibold" title={email}>
            {email}
          </p>
          {!obstacle && (
            <p className="flex items-center gap-2 text-note text-success-ink">
              <span className="size-2 rounded-full bg-success motion-safe:animate-pulse" />
              {t('data.sync.status.connected')}
            </p>
          )}
        </div>
        <ModuleHeaderButton title={t('data.sync.logout')} disabled={isLeaving} onClick={logOut}>
          {isLeaving ? <LoaderCircleIcon className="motion-safe:animate-spin" /> : <LogOutIcon />}
        </ModuleHeaderButton>
        <ConfirmDialog
          isOpen={isAsking}
          title={t('data.sync.logoutUnsent.title')}
          message={t('data.sync.logoutUnsent.message')}
          cancelText={t('data.sync.logoutUnsent.wait')}
          confirmText={t('data.sync.logoutUnsent.confirm')}
          onCancel={() => ask(false)}
          onConfirm={() => {
            // The dialog closes at once and doesn't wait for the sign-out to end.
            ask(false);
            handleLogout();
          }}
        />
      </section>

      {obstacle || (
        <section className={CARD}>
          <span className="flex w-11 shrink-0 justify-center [&_svg]:size-5">
            <ArrowUpIcon
              className={/push|both/.test(activity) ? 'text-accent' : 'text-line-strong'}
            />
            <ArrowDownIcon
              className={/pull|both/.test(activity) ? 'text-accent' : 'text-line-strong'}
            />
          </span>
          <div className="min-w-0 flex-1">
            <p className="font-semibold">
              {isSyncEnabled ? t('data.sync.status.enabled') : t('data.sync.status.disabled')}
              {activity !== 'idle' && (
                <span className="ms-2 font-normal text-accent-ink text-note">
                  {t(ACTIVITIES[activity])}
                </span>
              )}
            </p>
            {isSyncEnabled && failedSince && (
              <p className="text-danger-ink text-note">
                {t('data.sync.failedSince', { time: formatMoment(failedSince, i18n.language) })}
              </p>
            )}
            {isSyncEnabled && lastSync && (
              <p className="text-muted text-note">
                {t('data.sync.lastSync', { time: formatSyncRelativeTime(lastSync, t) })}
              </p>
            )}
          </div>
          <input
            type="checkbox"
            role="switch"
            aria-label={t('data.sync.autoSync')}
            checked={isSyncEnabled}
            aria-checked={isSyncEnabled}
            disabled={isSyncing}
            onChange={toggleSyncEnabled}
            className="switch cursor-pointer disabled:cursor-wait disabled:opacity-50"
          />
        </section>
      )}
    </div>
  );
}

/**
 * Gives date and clock time in the user's language, where the last successful sync is told as time
 * passed.
 */
const formatMoment = (time: string, language: string) =>
  new Date(time).toLocaleString(language, { dateStyle: 'medium', timeStyle: 'short' });

const CARD = 'flex min-h-19.5 items-center gap-3 rounded-inner border border-line bg-surface p-4';

/**
 * The keys are the values that syncActivity has during a sync. The arrows test for the same words:
 * 'push' lights the upper arrow, 'pull' the lower one and 'both' the two together. 'idle' has no
 * entry, so it must be ruled out before the lookup.
 */
const ACTIVITIES = {
  push: 'data.sync.status.uploading',
  pull: 'data.sync.status.downloading',
  both: 'data.sync.status.syncing',
} as const;
