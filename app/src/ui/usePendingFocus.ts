import { useEffect, useEffectEvent, useState } from 'react';
import { afterWord } from '../writing/caret';
import type { ModuleProps } from './moduleProps';

/** After this time, the module has rendered its field. */
const READY_MS = 100;

type PendingFocus = Pick<ModuleProps, 'pendingFocus' | 'onFocusApplied'> & { isLoaded?: boolean };

/** Focuses a module when the page around it asks for that. */
export function usePendingFocus(
  { pendingFocus, onFocusApplied, isLoaded = true }: PendingFocus,
  focus: () => void,
) {
  const [isReady, setReady] = useState(false);
  useEffect(() => {
    if (!isLoaded) return;
    const timer = setTimeout(setReady, READY_MS, true);
    return () => clearTimeout(timer);
  }, [isLoaded]);

  const apply = useEffectEvent(() => {
    focus();
    onFocusApplied?.();
  });
  useEffect(() => {
    if (isReady && pendingFocus) afterWord(() => apply());
  }, [isReady, pendingFocus]);
}
