import { useTranslation } from 'react-i18next';

/** Marks a text that could not be stored, which would look like any other without it. */
export function UnsavedNote() {
  const { t } = useTranslation();
  return <p className="shrink-0 text-hint text-warning-ink">{t('pasteBoard.item.unsaved')}</p>;
}
