/*
 * Catches the failure of one module, so that the rest of the dashboard stays usable, and shows
 * `FailureMessage` in a card of the same size. The ready signal wraps that card too, so whoever
 * waits for `onReady` is not left waiting by a failure.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { afterFirstScreen } from '../../services/afterFirstScreen';
import { lazyWithRetry } from '../../services/lazyWithRetry';
import { Boundary } from '../../ui/Boundary';
import { Card, maximizedCardClass } from '../../ui/Card';
import { StandaloneReadySignal } from '../standalone/StandaloneReadySignal';
import { MODULE_TITLES } from './moduleTitles';

const FailureMessage = lazyWithRetry(() => import('./FailureMessage'), 'failure-message', null);
// Fetched ahead of need, because a module may fail for want of a connection, and the message could
// not be loaded then either.
afterFirstScreen().then(FailureMessage.preload);

type ModuleBoundaryProps = {
  id: keyof typeof MODULE_TITLES;
  isMaximized?: boolean;
  /** Also called when only the message is shown. */
  onReady?: () => void;
  children: ReactNode;
};

/** If a module fails, shows a message in its place. */
export function ModuleBoundary({ id, isMaximized, onReady, children }: ModuleBoundaryProps) {
  const { t } = useTranslation();
  return (
    <Boundary
      fallback={() => (
        <StandaloneReadySignal onReady={onReady}>
          <Card className={`p-3 ${isMaximized ? maximizedCardClass : 'h-full'}`}>
            <div className="grid size-full place-content-center-safe overflow-y-auto [container-type:size]">
              <FailureMessage name={t(MODULE_TITLES[id])} />
            </div>
          </Card>
        </StandaloneReadySignal>
      )}
    >
      {children}
    </Boundary>
  );
}
