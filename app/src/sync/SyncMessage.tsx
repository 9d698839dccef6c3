import type { TFunction } from 'i18next';
import { useTranslation } from 'react-i18next';
import { openDataTab, openStorageMap } from '../services/openDataTab';
import type { SyncToastDetail } from '../storage/reportLocalFailure';
import { Toast } from '../ui/Toast';

type SyncMessageProps = { detail: SyncToastDetail; onClose: () => void };

/** Tells how a sync went, and also when this device could not store a change, with or without an account. */
export function SyncMessage({ detail, onClose }: SyncMessageProps) {
  const { t } = useTranslation();
  const { kind, isFull } = detail;
  const { type, duration } = LOOKS[kind];
  const signIn = { label: t('data.sync.login'), run: () => openDataTab('sync') };
  const showMap = { label: t('data.tabs.storage'), run: openStorageMap };
  return (
    <Toast
      message={describe(detail, t)}
      type={type}
      duration={isFull ? 10_000 : duration}
      action={kind === 'signed_out' ? signIn : isFull || kind === 'damaged' ? showMap : undefined}
      onClose={onClose}
    />
  );
}

const LOOKS = {
  success: { type: 'success', duration: 3000 },
  error: { type: 'error', duration: 5000 },
  no_change: { type: 'info', duration: 3000 },
  // The user may be away when the session ends or when the browser starts again after a power cut.
  signed_out: { type: 'warning', duration: 24 * 3_600_000 },
  damaged: { type: 'warning', duration: 24 * 3_600_000 },
} as const;

const CARRIED = {
  push: 'data.sync.toast.upload',
  pull: 'data.sync.toast.download',
} as const;

function describe(detail: SyncToastDetail, t: TFunction): string {
  const { kind, direction, count = 0, categories, reason = '', scope, isFull } = detail;
  if (kind === 'signed_out') return t('data.sync.toast.signedOut');
  if (kind === 'damaged') return t('data.sync.toast.damaged');
  if (kind === 'no_change') return t('data.sync.toast.noChange');
  if (kind === 'success') {
    const areas = (categories ?? []).map(
      ({ id, count }) => `${t(`data.sync.toast.category.${id}`, id)} ${count}`,
    );
    const carried = (direction && CARRIED[direction]) ?? 'data.sync.toast.updated';
    return t(carried, { count }) + (areas.length ? ` (${areas.join(' · ')})` : '');
  }
  if (isFull)
    return t(scope === 'local' ? 'data.sync.toast.storageFull' : 'data.sync.toast.noRoom');
  if (scope === 'local') return t('data.sync.toast.localSaveFailed');
  if (LOST_CONNECTION.test(reason))
    return t('data.sync.toast.failed', { reason: t('data.sync.errors.networkError') });
  if (!reason || FOR_PROGRAMS.test(reason)) return t('data.sync.toast.failedGeneric');
  return t('data.sync.toast.failed', { reason });
}

/** An error code, or what the browser says in English of an answer that it cannot read. */
const FOR_PROGRAMS = /^([a-z]+(_[a-z]+)+$|[A-Z]\w*Error:)/;

/** How the different browsers word a lost connection. */
const LOST_CONNECTION =
  /failed to fetch|networkerror when|load failed|fetch failed|(signal|operation|request) (timed out|was aborted)/i;
