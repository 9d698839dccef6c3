import { useEffect, useEffectEvent, useState } from 'react';
import type { BrainDumpProps } from '../brainDumpProps';

const READY_MS = 100;
/** The card has grown into its large view by then. */
const MAXIMIZED_MS = 300;

/** Puts the keyboard into the composer when the page around asks for it, and in the large view. */
export function useComposerFocus(
  {
    isLoaded = true,
    pendingFocus,
    onFocusApplied,
    isMaximized,
    autoFocusOnMaximize = true,
  }: BrainDumpProps,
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
    if (isReady && pendingFocus) apply();
  }, [isReady, pendingFocus]);

  const enter = useEffectEvent(focus);
  const isWanted =
    isMaximized && autoFocusOnMaximize && !new URLSearchParams(location.search).has('task');
  useEffect(() => {
    if (!isWanted) return;
    const timer = setTimeout(() => enter(), MAXIMIZED_MS);
    return () => clearTimeout(timer);
  }, [isWanted]);
}
