/*
 * Puts the choice between merging this device's data with the account's and replacing it, with
 * signing out as a third way. Merging starts on the click, while replacing goes through a dialog
 * first; both then run through the same transition, which blocks the two buttons meanwhile. For
 * foreign data, merging is disabled and the texts change. Once the question counts as answered and
 * no decision is running here, the page is loaded anew.
 */
import { CloudDownloadIcon, RefreshCwIcon, TriangleAlertIcon } from 'lucide-react';
import { type ReactNode, useEffect, useState, useTransition } from 'react';
import { useTranslation } from 'react-i18next';
import { useOnlineStatus } from '../services/useOnlineStatus';
import { quietStorage } from '../storage/quietStorage';
import { Button } from '../ui/Button';
import { ConfirmDialog } from '../ui/ConfirmDialog';
import { ModuleHeaderButton } from '../ui/ModuleHeaderButton';
import type { SyncDecision } from './known/syncTypes';
import { listUnsentKeys } from './known/unsentChanges';
import { useSync } from './useSync';

type SyncDecisionCardProps = {
  /** The data on this device belongs to another account than the signed-in one. */
  isForeign?: boolean;
  /** The question was answered, in any window or by signing out. */
  isAnswered?: boolean;
};

/** Asks what becomes of the data that was on this device before its user signed in. */
export function SyncDecisionCard({ isForeign, isAnswered }: SyncDecisionCardProps) {
  const { t } = useTranslation();
  // `error` is a translation key, not a finished text, and is shown through `t`.
  const { resolveSyncDecision, error, handleLogout } = useSync();
  const isOnline = useOnlineStatus();
  // Opens the dialog for replacing. While it is open, the unsent keys are looked up in storage, so
  // the warning appears only if there is something to lose.
  const [isReplacing, setReplacing] = useState(false);
  const [isBusy, begin] = useTransition();

  // The answer may show up while this window is still carrying it out. A reload at that moment
  // would cut the work short, so it waits for isBusy to fall. An answer from another window finds
  // nothing running here and reloads at once.
  useEffect(() => {
    if (isAnswered && !isBusy) location.reload();
  }, [isAnswered, isBusy]);

  // Nothing is thrown to the button: a refusal is announced, an exception is logged, and in both
  // cases the transition ends and the buttons can be used again.
  const decide = (choice: SyncDecision) =>
    begin(async () => {
      try {
        const answer = await resolveSyncDecision(choice);
        // No answer at all counts as done. Only an explicit `success: false` goes on to the event,
        // which DataSyncProvider also hears and takes as a failed sync, as its detail has no local
        // scope.
        if (answer?.success !== false) return;
        window.dispatchEvent(new CustomEvent('nefo-sync-toast', { detail: { kind: 'error' } }));
      } catch (failure) {
        // The engine has told the user of the failure, and the question stays.
        console.warn('[Sync] The decision failed:', failure);
      }
    });

  return (
    <section className="flex flex-col items-center gap-4 rounded-inner border border-line bg-surface p-5 text-center">
      <span className="grid size-11 place-items-center rounded-full bg-warning-soft text-warning-ink">
        <TriangleAlertIcon className="size-5" />
      </span>
      <div className="text-balance">
        <h3 className="font-semibold text-lg">{t('data.sync.conflict.title')}</h3>
        <p className="mt-1 text-muted">
          {isForeign
            ? t('data.sync.conflict.foreignDescription')
            : t('data.sync.conflict.description')}
        </p>
      </div>
      <div className="grid w-full gap-4 sm:grid-cols-2">
        <Choice
          hint={
            isForeign
              ? t('data.sync.conflict.mergeDisabledHint')
              : t('data.sync.conflict.mergeDesc')
          }
        >
          <Button disabled={isForeign || isBusy} onClick={() => decide('merge')}>
            <RefreshCwIcon className={isBusy ? 'motion-safe:animate-spin' : ''} />
            {t('data.sync.conflict.merge')}
          </Button>
        </Choice>
        <Choice hint={t('data.sync.conflict.overwriteDesc')}>
          <Button look="plain" disabled={isBusy} onClick={() => setReplacing(true)}>
            <CloudDownloadIcon />
            {t('data.sync.conflict.overwrite')}
          </Button>
        </Choice>
      </div>
      {!isOnline && (
        <p role="status">
          {isForeign ? t('data.sync.errors.networkError') : t('data.sync.offlineLocal')}
        </p>
      )}
      {error && (
        <p role="alert" className="text-danger-ink text-note">
          {t(error)}
        </p>
      )}
      <ModuleHeaderButton onClick={handleLogout}>{t('data.sync.logout')}</ModuleHeaderButton>
      <ConfirmDialog
        isOpen={isReplacing}
        isDanger
        title={t('data.sync.conflict.overwrite')}
        message={
          isForeign
            ? t('data.sync.conflict.confirmForeign')
            : t('data.sync.conflict.confirmOverwrite')
        }
        onCancel={() => setReplacing(false)}
        onConfirm={() => {
          // Closed before the work begins, so that the card behind it shows the progress and any
          // error.
          setReplacing(false);
          decide('overwrite_local');
        }}
      >
        {isReplacing && listUnsentKeys(quietStorage).length > 0 && (
          <p className="font-medium text-danger-ink">{t('data.sync.conflict.unsent')}</p>
        )}
      </ConfirmDialog>
    </section>
  );
}

/**
 * Keeps the hint under its button, where it also explains why merging is disabled.
 */
function Choice({ hint, children }: { hint: string; children: ReactNode }) {
  return (
    <div className="flex flex-col gap-2">
      {children}
      <p className="text-balance text-muted text-note">{hint}</p>
    </div>
  );
}
