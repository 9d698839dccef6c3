import { UploadIcon } from 'lucide-react';
import { useTranslation } from 'react-i18next';

/** Covers the board while the user drags something over the page that the board would take. */
export function BoardDropOverlay({ isActive }: { isActive: boolean }) {
  const { t } = useTranslation();
  if (!isActive) return null;
  return (
    <div className="pointer-events-none absolute inset-0 z-(--layer-lifted) grid place-items-center rounded-[inherit] border-2 border-accent border-dashed bg-accent-soft/80 backdrop-blur-xs transition-opacity duration-(--motion-enter) starting:opacity-0">
      <p className="flex items-center gap-2 rounded-inner bg-raised px-5 py-3 font-semibold text-accent-ink text-body shadow-popover">
        <UploadIcon className="size-5" />
        {t('pasteBoard.releaseToDrop')}
      </p>
    </div>
  );
}
