import { type RefObject, useEffect, useEffectEvent } from 'react';
import type { KeyCombo } from '../../records/appShortcuts';
import { isTextEntryTarget } from '../../services/isTextEntryTarget';
import { isPressed, useGlobalShortcut } from '../../services/useGlobalShortcut';

export type BoardShortcuts = Partial<
  Record<
    'focusPasteBoard' | 'searchPasteBoard' | 'prevBoardTab' | 'nextBoardTab',
    KeyCombo & { label?: string }
  >
>;

type BoardKeys = {
  surfaceRef: RefObject<HTMLElement | null>;
  shortcuts: BoardShortcuts;
  /** While a card has the board to itself there are no tabs and no search. */
  isDetail: boolean;
  /** Whoever shows several modules hears the key that leads to the board. */
  focusComposer?: () => void;
  stepTab: (steps: 1 | -1) => void;
  leaveFullscreen?: () => void;
};

/** The keys of the board, which work anywhere in the window but in a text. */
export function useBoardKeys({
  surfaceRef,
  shortcuts,
  isDetail,
  focusComposer,
  stepTab,
  leaveFullscreen,
}: BoardKeys) {
  useGlobalShortcut(shortcuts.focusPasteBoard, () => focusComposer?.(), Boolean(focusComposer));

  const press = useEffectEvent((event: KeyboardEvent) => {
    const surface = surfaceRef.current;
    if (event.defaultPrevented || event.isComposing || surface?.closest('[inert]')) return;
    if (event.key === 'Escape' && leaveFullscreen) {
      event.preventDefault();
      return leaveFullscreen();
    }
    if (isDetail || isTextEntryTarget(event.target)) return;
    const { prevBoardTab, nextBoardTab, searchPasteBoard } = shortcuts;
    const steps = isFor(nextBoardTab, event) ? 1 : isFor(prevBoardTab, event) ? -1 : 0;
    if (steps && isBarInSight(surface)) {
      event.preventDefault();
      stepTab(steps);
    }
    const search = surface?.querySelector<HTMLInputElement>('[id$="-search-input"]');
    if (search && isFor(searchPasteBoard, event)) {
      event.preventDefault();
      search.focus();
      search.select();
    }
  });
  useEffect(() => {
    // Before the page around, which has an answer of its own to some of them.
    const hear = (event: KeyboardEvent) => press(event);
    document.addEventListener('keydown', hear);
    return () => document.removeEventListener('keydown', hear);
  }, []);
}

/** Further up or down the page, the key leads from one control to the next as anywhere. */
function isBarInSight(surface: HTMLElement | null): boolean {
  const bar = surface?.querySelector('[data-board-bar]')?.getBoundingClientRect();
  return Boolean(bar && bar.top <= window.innerHeight && bar.bottom >= 0);
}

/** What is Cmd on one keyboard is Ctrl on another. */
function isFor(combo: KeyCombo | undefined, event: KeyboardEvent): boolean {
  if (!combo) return false;
  const isCommand = combo.metaKey && !combo.ctrlKey;
  return (
    isPressed(combo, event) ||
    (isCommand === true && isPressed({ ...combo, metaKey: false, ctrlKey: true }, event))
  );
}
