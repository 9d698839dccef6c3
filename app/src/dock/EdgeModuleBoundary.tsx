import type { ReactNode } from 'react';
import { StandaloneReadySignal } from '../dashboard/standalone/StandaloneReadySignal';
import { Boundary } from '../ui/Boundary';

type EdgeModuleBoundaryProps = {
  retryLabel: string;
  /** Also called when only the button to try again is shown. */
  onReady: () => void;
  children: ReactNode;
};

/** After an error in a module, shows a button to try again. Other modules and the rail go on working. */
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
