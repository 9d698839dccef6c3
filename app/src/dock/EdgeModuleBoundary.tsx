import type { ReactNode } from 'react';
import { StandaloneReadySignal } from '../dashboard/standalone/StandaloneReadySignal';
import { Boundary } from '../ui/Boundary';

type EdgeModuleBoundaryProps = {
  retryLabel: string;
  /** Called as well when there is only the button to see. */
  onReady: () => void;
  children: ReactNode;
};

/** A module that breaks can be tried again, and leaves the others and the rail as they are. */
export function EdgeModuleBoundary({ retryLabel, onReady, children }: EdgeModuleBoundaryProps) {
  return (
    <Boundary
      fallback={(_error, retry) => (
        <StandaloneReadySignal onReady={onReady}>
          <button type="button" className="edge-retry" onClick={retry}>
            {retryLabel}
          </button>
        </StandaloneReadySignal>
      )}
    >
      {children}
    </Boundary>
  );
}
