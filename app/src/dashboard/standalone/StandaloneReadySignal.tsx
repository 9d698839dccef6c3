import { type ReactNode, useLayoutEffect } from 'react';

type StandaloneReadySignalProps = { onReady?: () => void; children: ReactNode };

/** Takes the static launch screen away once there is something to see in its place. */
export function StandaloneReadySignal({ onReady, children }: StandaloneReadySignalProps) {
  useLayoutEffect(() => {
    document.getElementById('standalone-launch-screen')?.remove();
    onReady?.();
  }, [onReady]);
  return children;
}
