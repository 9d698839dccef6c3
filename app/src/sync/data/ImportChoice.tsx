/*
 * Shows an alert dialog with the name of the chosen backup and three answers: merge, replace or
 * cancel. It changes no data itself but reports the answer to its parent, which also decides when
 * it is open. Cancel has the initial focus, so pressing Enter at once replaces nothing.
 */
import { TriangleAlertIcon } from 'lucide-react';
import { useId, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { ImportMode } from '../../storage/backup';
import { Button } from '../../ui/Button';
import { Dialog } from '../../ui/Dialog';

type ImportChoiceProps = {
  isOpen: boolean;
  fileName?: string;
  onChoose: (mode: ImportMode) => void;
  /**
   * Also called when the dialog is closed in another way than by its button.
   */
  onCancel: () => void;
};

/** Asks whether a backup is to be merged with the data of this device, or to replace it. */
export function ImportChoice({ isOpen, fileName, onChoose, onCancel }: ImportChoiceProps) {
  const { t } = useTranslation();
  const id = useId();
  // The name stays while the dialog fades.
  const [shownName, showName] = useState(fileName);
  // On closing, the parent passes no name any more, and the condition on `isOpen` keeps the last
  // one. Setting state while rendering makes React render again at once, and the comparison stops
  // that from repeating.
  if (isOpen && shownName !== fileName) showName(fileName);
  return (
    <Dialog
      isOpen={isOpen}
      onClose={onCancel}
      role="alertdialog"
      aria-labelledby={`${id}-title`}
      aria-describedby={`${id}-text`}
    >
      <div className="grid size-11 place-items-center rounded-full bg-warning-soft text-warning">
        <TriangleAlertIcon className="size-5" />
      </div>
      <h2 id={`${id}-title`} className="mt-4 text-balance font-semibold text-body">
        {t('backup.importChoiceTitle')}
      </h2>
      <div id={`${id}-text`} className="mt-2 grid gap-2 text-muted">
        <p>{t('backup.importChoiceDesc')}</p>
        <p>{t('backup.importMergeHint')}</p>
      </div>
      {shownName && (
        <p className="mt-3 rounded-control bg-sunken px-3 py-2 font-mono text-muted text-xs wrap-anywhere">
          {shownName}
        </p>
      )}
      <div className="mt-6 grid gap-2">
        <Button onClick={() => onChoose('merge')}>{t('backup.importMerge')}</Button>
        <Button look="danger" onClick={() => onChoose('overwrite')}>
          {t('backup.importOverwrite')}
        </Button>
        <Button look="plain" autoFocus onClick={onCancel}>
          {t('common.cancel')}
        </Button>
      </div>
    </Dialog>
  );
}
