import { type RefObject, useEffect, useEffectEvent, useState } from 'react';
import type { ModuleProps } from '../../ui/moduleProps';

/** The composer has come by then. */
const READY_MS = 100;

/** Puts the keyboard into the composer when the page around asks for it. */
export function useComposerFocus(
  { pendingFocus, onFocusApplied }: Pick<ModuleProps, 'pendingFocus' | 'onFocusApplied'>,
  field: RefObject<HTMLElement | null>,
): () => void {
  const [isReady, setReady] = useState(false);
  useEffect(() => {
    const timer = setTimeout(setReady, READY_MS, true);
    return () => clearTimeout(timer);
  }, []);

  const focus = () => field.current?.focus();
  const apply = useEffectEvent(() => {
    focus();
    onFocusApplied?.();
  });
  useEffect(() => {
    if (isReady && pendingFocus) apply();
  }, [isReady, pendingFocus]);
  return focus;
}
