import { type RefObject, useEffect, useEffectEvent } from 'react';
import { flushSync } from 'react-dom';
import { usePendingFocus } from '../../../ui/usePendingFocus';
import { afterWord } from '../../../writing/caret';
import { isTextEntryTarget } from '../../../writing/isTextEntryTarget';
import type { BrainDumpProps } from '../brainDumpProps';
import type { ArchiveView } from './useArchiveView';

/** After this time, the task list has grown to its maximised size. */
const MAXIMIZED_MS = 300;

/**
 * Focuses the composer when the page around asks for it, and when the task list is maximised.
 * Returns the function that does so, for the keyboard shortcut.
 */
export function useComposerFocus(
  { isMaximized, autoFocusOnMaximize = true, ...props }: BrainDumpProps,
  composer: RefObject<{ focus: () => void } | null>,
  archive: ArchiveView,
) {
  const focus = () => composer.current?.focus();
  const startWriting = () => {
    if (!archive.isOpen) return focus();
    // The archive covers the composer, so it is closed first. What the user was editing there is
    // saved when it loses the focus.
    queueMicrotask(() => {
      (document.activeElement as HTMLElement | null)?.blur();
      flushSync(() => archive.setOpen(false));
      focus();
    });
  };

  usePendingFocus(props, startWriting);

  const enter = useEffectEvent(() => {
    const { activeElement: focused } = document;
    // Leaves the focus where it is if the user has begun to write elsewhere meanwhile. The hidden field for the
    // first words only keeps them for this one.
    if (!isTextEntryTarget(focused) || focused?.ariaHidden) focus();
  });
  const isWanted =
    isMaximized && autoFocusOnMaximize && !new URLSearchParams(location.search).has('task');
  useEffect(() => {
    if (!isWanted) return;
    const timer = setTimeout(() => afterWord(() => enter()), MAXIMIZED_MS);
    return () => clearTimeout(timer);
  }, [isWanted]);

  return startWriting;
}
