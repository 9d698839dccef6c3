import { useTranslation } from 'react-i18next';

/** Stands beside a text that could not be stored, and else would look like any other. */
export function UnsavedNote({ className = '' }: { className?: string }) {
  const { t } = useTranslation();
  return (
    <p className={`shrink-0 text-hint text-warning-ink ${className}`}>
      {t('pasteBoard.item.unsaved')}
    </p>
  );
}
