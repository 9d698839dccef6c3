import { type ReactNode, useLayoutEffect } from 'react';

type StandaloneReadySignalProps = { onReady?: () => void; children: ReactNode };

/** Removes the static launch screen once its children are rendered. */
export function StandaloneReadySignal({ onReady, children }: StandaloneReadySignalProps) {
  useLayoutEffect(() => {
    document.getElementById('standalone-launch-screen')?.remove();
    onReady?.();
  }, [onReady]);
  return children;
}
