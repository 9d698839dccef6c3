/*
 * Renders the card through which a user generates, reveals, copies, replaces and revokes an access
 * key. useAccessKey keeps the key's state and runs the actions, while the copy feedback and the
 * way to the account come from the caller. The field's button works in two steps: without a token
 * it asks for one with 'reveal', and once the token is there it copies it. Replacing or revoking
 * an existing key waits for the dialog, but a first key is generated at once.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '../../../ui/Button';
import { Card } from '../../../ui/Card';
import { ConfirmDialog } from '../../../ui/ConfirmDialog';
import { CopyField, CopyLabel } from './CopyField';
import { useAccessKey } from './useAccessKey';
import type { Copy } from './useCopy';

/**
 * Shown for a key that exists but has not been revealed. The length is fixed, so it tells nothing
 * about the real key.
 */
const HIDDEN = '•'.repeat(20);
/**
 * A code added here also needs a translation under helpModal.integrations.errors, since the code
 * becomes part of the text's name.
 */
const ERRORS = ['sign_in_required', 'key_not_recoverable', 'api_unavailable'] as const;

export function KeyCard({ copy, onAccount }: { copy: Copy; onAccount: () => void }) {
  const { t } = useTranslation();
  const { manage, busy, hasKey, token, isReady, isAnswered, error } = useAccessKey();
  // The action that waits for a confirmation. Null keeps the dialog closed.
  const [asking, ask] = useState<'rotate' | 'revoke' | null>(null);
  // 'api_unavailable' is found and keeps its own text, while an unlisted code such as 'timeout'
  // gives 'other'.
  const known = ERRORS.find((code) => code === error) ?? 'other';
  // The cloud comes first: without it, the status does not mention a key.
  const state = !isReady ? 'cloudMissing' : hasKey ? 'enabled' : 'noKey';
  // Busy wins over an error, so the last failure is not shown while the next action runs. It also
  // covers the first request, when isReady is still false.
  const status = busy
    ? t('helpModal.integrations.connecting')
    : error
      ? t(`helpModal.integrations.errors.${known}`)
      : t(`helpModal.integrations.${state}`);
  return (
    <Card className="flex flex-col gap-3">
      <h3 className="font-semibold text-body">{t('helpModal.integrations.key')}</h3>
      <CopyField
        label={t('helpModal.integrations.key')}
        value={token || (hasKey ? HIDDEN : '')}
        disabled={busy || !hasKey}
        onClick={() => void (token ? copy.copy('token', token) : manage('reveal'))}
      >
        {token ? <CopyLabel copy={copy} target="token" /> : t('helpModal.integrations.view')}
      </CopyField>
      <p className="text-muted text-note">{t('helpModal.integrations.keepPrivate')}</p>
      <div className="flex flex-wrap gap-2">
        <Button
          disabled={busy || !isReady}
          onClick={() => void (hasKey ? ask('rotate') : manage('rotate'))}
        >
          {hasKey ? t('helpModal.integrations.reset') : t('helpModal.integrations.generate')}
        </Button>
        <Button look="plain" disabled={busy || !hasKey} onClick={() => ask('revoke')}>
          {t('helpModal.integrations.disable')}
        </Button>
        <Button look="plain" disabled={busy} onClick={() => void manage('status')}>
          {t('helpModal.integrations.refresh')}
        </Button>
      </div>
      <div className="flex flex-wrap items-center gap-3">
        <p
          role="status"
          className={`text-note ${error && !busy ? 'text-danger-ink' : 'text-muted'}`}
        >
          {status}
        </p>
        {isAnswered && !isReady && (
          <button type="button" className="chip press" onClick={onAccount}>
            {t('helpModal.integrations.account')}
          </button>
        )}
      </div>
      <ConfirmDialog
        isOpen={asking !== null}
        title={
          asking === 'revoke'
            ? t('helpModal.integrations.confirmDisable')
            : t('helpModal.integrations.confirmReset')
        }
        message={asking === 'revoke' ? '' : t('helpModal.integrations.confirmResetDesc')}
        isDanger
        onCancel={() => ask(null)}
        onConfirm={() => {
          // The check keeps null out of manage. The dialog closes at once, without waiting for the
          // answer.
          if (asking) void manage(asking);
          ask(null);
        }}
      />
    </Card>
  );
}
