import type { TFunction } from 'i18next';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useIdleImport } from '../services/useIdleImport';
import type { SyncToastDetail } from '../storage/reportLocalFailure';

/** Says what a sync has carried, and that a change could not be saved on this device. */
export function SyncToast() {
  const { t } = useTranslation();
  const [shown, show] = useState<{ detail: SyncToastDetail; at: number } | null>(null);
  const toast = useIdleImport(() => import('../ui/Toast'));

  useEffect(() => {
    const hear = ({ detail, timeStamp: at }: WindowEventMap['nefo-sync-toast']) => {
      if (detail && Object.hasOwn(LOOKS, detail.kind)) show({ detail, at });
    };
    window.addEventListener('nefo-sync-toast', hear);
    return () => window.removeEventListener('nefo-sync-toast', hear);
  }, []);

  if (!shown || !toast) return null;
  const { detail, at } = shown;
  return (
    <toast.Toast
      // The same message again gets its full time again.
      key={at}
      message={describe(detail, t)}
      type={LOOKS[detail.kind]}
      duration={detail.kind === 'error' ? 5000 : 3000}
      onClose={() => show(null)}
    />
  );
}

const LOOKS = { success: 'success', error: 'error', no_change: 'info' } as const;

const CARRIED = {
  push: 'data.sync.toast.upload',
  pull: 'data.sync.toast.download',
} as const;

function describe(detail: SyncToastDetail, t: TFunction): string {
  const { kind, direction, count = 0, categories, reason, scope } = detail;
  if (kind === 'no_change') return t('data.sync.toast.noChange');
  if (kind === 'success') {
    const areas = (categories ?? []).map(
      ({ id, count }) => `${t(`data.sync.toast.category.${id}`, id)} ${count}`,
    );
    const carried = (direction && CARRIED[direction]) ?? 'data.sync.toast.updated';
    return t(carried, { count }) + (areas.length ? ` (${areas.join(' · ')})` : '');
  }
  if (scope === 'local') return t('data.sync.toast.localSaveFailed');
  return reason ? t('data.sync.toast.failed', { reason }) : t('data.sync.toast.failedGeneric');
}
