import type { RefObject } from 'react';
import { useKeyDown } from '../../hooks/useKeyDown';
import type { KeyCombo } from '../../records/appShortcuts';
import { isPressed, useGlobalShortcut } from '../../services/useGlobalShortcut';
import { isTextEntryTarget } from '../../writing/isTextEntryTarget';

export type BoardShortcuts = Partial<
  Record<
    'focusPasteBoard' | 'searchPasteBoard' | 'prevBoardTab' | 'nextBoardTab',
    KeyCombo & { label?: string }
  >
>;

type BoardKeys = {
  surfaceRef: RefObject<HTMLElement | null>;
  shortcuts: BoardShortcuts;
  /** A single card is shown on the whole board, where there are no tabs and no search. */
  isDetail: boolean;
  /** Focuses the field for new cards. Missing on the dashboard, which answers this shortcut itself. */
  focusComposer?: () => void;
  stepTab: (steps: 1 | -1) => void;
  /** Leaves the large view or the selection of cards. */
  leave?: () => void;
};

/**
 * The board's keyboard shortcuts. They work anywhere in the window but, except for Escape, not in
 * text fields.
 */
export function useBoardKeys({
  surfaceRef,
  shortcuts,
  isDetail,
  focusComposer,
  stepTab,
  leave,
}: BoardKeys) {
  useGlobalShortcut(shortcuts.focusPasteBoard, () => focusComposer?.(), Boolean(focusComposer));

  const press = (event: KeyboardEvent) => {
    const surface = surfaceRef.current;
    if (event.defaultPrevented || event.isComposing || surface?.closest('[inert]')) return;
    if (event.key === 'Escape' && leave) {
      event.preventDefault();
      return leave();
    }
    if (isDetail || isTextEntryTarget(event.target)) return;
    const { prevBoardTab, nextBoardTab, searchPasteBoard } = shortcuts;
    const steps = isFor(nextBoardTab, event) ? 1 : isFor(prevBoardTab, event) ? -1 : 0;
    if (steps && isBarInSight(surface) && !isInForm(event.target)) {
      event.preventDefault();
      stepTab(steps);
    }
    const search = surface?.querySelector<HTMLInputElement>('[id$="-search-input"]');
    if (search && isFor(searchPasteBoard, event)) {
      event.preventDefault();
      search.focus();
      search.select();
    }
  };
  // The board answers a key before the shortcuts of the page, which listen on the window.
  useKeyDown(press, { target: document });
}

/**
 * The keys for the next and the former tab, by default Tab, work only while the tabs are visible.
 * Elsewhere on the page, Tab moves the focus as usual.
 */
function isBarInSight(surface: HTMLElement | null): boolean {
  const bar = surface?.querySelector('[data-board-bar]')?.getBoundingClientRect();
  return Boolean(bar && bar.top <= window.innerHeight && bar.bottom >= 0);
}

/** From the field of a composer, Tab leads to its buttons, and on from each of them. */
function isInForm(target: EventTarget | null): boolean {
  return target instanceof Element && target.closest('form') !== null;
}

/**
 * Whether these keys were pressed. A shortcut with Cmd can also be pressed with Ctrl, for keyboards
 * without Cmd.
 */
function isFor(combo: KeyCombo | undefined, event: KeyboardEvent): boolean {
  if (!combo) return false;
  const isCommand = combo.metaKey && !combo.ctrlKey;
  return (
    isPressed(combo, event) ||
    (isCommand === true && isPressed({ ...combo, metaKey: false, ctrlKey: true }, event))
  );
}
