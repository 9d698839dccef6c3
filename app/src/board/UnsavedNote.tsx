import { useTranslation } from 'react-i18next';

/** Marks a text that could not be stored, which would look like any other without it. */
export function UnsavedNote({ className = '' }: { className?: string }) {
  const { t } = useTranslation();
  return (
    <p className={`shrink-0 text-hint text-warning-ink ${className}`}>
      {t('pasteBoard.item.unsaved')}
    </p>
  );
}
