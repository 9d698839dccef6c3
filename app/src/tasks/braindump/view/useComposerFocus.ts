import { type RefObject, useEffect, useEffectEvent } from 'react';
import { flushSync } from 'react-dom';
import { isTextEntryTarget } from '../../../services/isTextEntryTarget';
import { usePendingFocus } from '../../../ui/usePendingFocus';
import type { BrainDumpProps } from '../brainDumpProps';
import type { ArchiveView } from './useArchiveView';

/** The card has grown into its large view by then. */
const MAXIMIZED_MS = 300;

/**
 * Puts the keyboard into the composer when the page around asks for it, and in the large view.
 * Answers the function for whoever else wants to write.
 */
export function useComposerFocus(
  { isMaximized, autoFocusOnMaximize = true, ...props }: BrainDumpProps,
  composer: RefObject<{ focus: () => void } | null>,
  archive: ArchiveView,
) {
  const focus = () => composer.current?.focus();
  const startWriting = () => {
    if (!archive.isOpen) return focus();
    // It covers the field. What is being changed in there is saved when it loses the focus.
    queueMicrotask(() => {
      (document.activeElement as HTMLElement | null)?.blur();
      flushSync(() => archive.setOpen(false));
      focus();
    });
  };

  usePendingFocus(props, startWriting);

  const enter = useEffectEvent(() => {
    // Whoever has begun to write elsewhere meanwhile goes on there.
    if (!isTextEntryTarget(document.activeElement)) focus();
  });
  const isWanted =
    isMaximized && autoFocusOnMaximize && !new URLSearchParams(location.search).has('task');
  useEffect(() => {
    if (!isWanted) return;
    const timer = setTimeout(() => enter(), MAXIMIZED_MS);
    return () => clearTimeout(timer);
  }, [isWanted]);

  return startWriting;
}
