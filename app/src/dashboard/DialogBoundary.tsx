/*
 * Wraps a dialog's content in an error boundary whose fallback is another dialog, fetched as its
 * own chunk after the first screen so that it is at hand when needed.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { afterFirstScreen } from '../services/afterFirstScreen';
import { lazyWithRetry } from '../services/lazyWithRetry';
import { Boundary } from '../ui/Boundary';

const DialogFailure = lazyWithRetry(() => import('./DialogFailure'), 'dialog-failure', null);
afterFirstScreen().then(DialogFailure.preload);

type DialogBoundaryProps = {
  title: 'data.management' | 'nav.layout' | 'nav.sos' | 'settings.title';
  isOpen: boolean;
  onClose: () => void;
  children: ReactNode;
};

/** If a dialog fails, shows a plain one with a message instead. The next opening tries again. */
export function DialogBoundary({ title, isOpen, onClose, children }: DialogBoundaryProps) {
  const { t } = useTranslation();
  return (
    <Boundary
      fallback={(_error, retry) => {
        // Closing tells the owner first and then resets the boundary, which otherwise would keep
        // the fallback in place of the children.
        const close = () => {
          onClose();
          retry();
        };
        return <DialogFailure name={t(title)} isOpen={isOpen} onClose={close} />;
      }}
    >
      {children}
    </Boundary>
  );
}
