import type { TFunction } from 'i18next';
import { useTranslation } from 'react-i18next';
import { openStorageMap } from '../services/openStorageMap';
import type { SyncToastDetail } from '../storage/reportLocalFailure';
import { Toast } from '../ui/Toast';

type SyncMessageProps = { detail: SyncToastDetail; onClose: () => void };

export function SyncMessage({ detail, onClose }: SyncMessageProps) {
  const { t } = useTranslation();
  return (
    <Toast
      message={describe(detail, t)}
      type={LOOKS[detail.kind]}
      duration={detail.isFull ? 10_000 : detail.kind === 'error' ? 5000 : 3000}
      action={detail.isFull ? { label: t('data.tabs.storage'), run: openStorageMap } : undefined}
      onClose={onClose}
    />
  );
}

const LOOKS = { success: 'success', error: 'error', no_change: 'info' } as const;

const CARRIED = {
  push: 'data.sync.toast.upload',
  pull: 'data.sync.toast.download',
} as const;

function describe(detail: SyncToastDetail, t: TFunction): string {
  const { kind, direction, count = 0, categories, reason, scope, isFull } = detail;
  if (kind === 'no_change') return t('data.sync.toast.noChange');
  if (kind === 'success') {
    const areas = (categories ?? []).map(
      ({ id, count }) => `${t(`data.sync.toast.category.${id}`, id)} ${count}`,
    );
    const carried = (direction && CARRIED[direction]) ?? 'data.sync.toast.updated';
    return t(carried, { count }) + (areas.length ? ` (${areas.join(' · ')})` : '');
  }
  if (isFull) return t('data.sync.toast.storageFull');
  if (scope === 'local') return t('data.sync.toast.localSaveFailed');
  // A code tells nobody anything.
  if (!reason || /^[a-z]+(_[a-z]+)+$/.test(reason)) return t('data.sync.toast.failedGeneric');
  return t('data.sync.toast.failed', {
    reason: LOST_CONNECTION.test(reason) ? t('data.sync.errors.networkError') : reason,
  });
}

/** In the words of each browser. */
const LOST_CONNECTION =
  /failed to fetch|networkerror when|load failed|fetch failed|(signal|operation) (timed out|was aborted)/i;
