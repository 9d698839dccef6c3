import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Boundary } from '../ui/Boundary';
import { Button } from '../ui/Button';
import { Dialog } from '../ui/Dialog';
import { FailureMessage } from './modules/FailureMessage';

type DialogBoundaryProps = {
  title: 'data.management' | 'nav.layout' | 'nav.sos' | 'settings.title';
  isOpen: boolean;
  onClose: () => void;
  children: ReactNode;
};

/** A dialog that breaks says so in a plain one. The next opening tries again. */
export function DialogBoundary({ title, isOpen, onClose, children }: DialogBoundaryProps) {
  const { t } = useTranslation();
  const name = t(title);
  return (
    <Boundary
      fallback={(_error, retry) => {
        const close = () => {
          onClose();
          retry();
        };
        return (
          <Dialog isOpen={isOpen} onClose={close} aria-label={name} className="text-center">
            <FailureMessage name={name} />
            <Button look="plain" className="mt-6" onClick={close}>
              {t('common.close')}
            </Button>
          </Dialog>
        );
      }}
    >
      {children}
    </Boundary>
  );
}
