/*
 * Draws a small dialog with a failure message, whose own dismissal and button both end in the same
 * onClose.
 */
import { useTranslation } from 'react-i18next';
import { Button } from '../ui/Button';
import { Dialog } from '../ui/Dialog';
import FailureMessage from './modules/FailureMessage';

type DialogFailureProps = { name: string; isOpen: boolean; onClose: () => void };

/** Replaces a dialog that has failed. */
export default function DialogFailure({ name, isOpen, onClose }: DialogFailureProps) {
  // The name arrives already translated, so only the button's label is looked up here.
  const { t } = useTranslation();
  return (
    <Dialog isOpen={isOpen} onClose={onClose} aria-label={name} className="text-center">
      <FailureMessage name={name} />
      <Button look="plain" className="mt-6" onClick={onClose}>
        {t('common.close')}
      </Button>
    </Dialog>
  );
}
