import { XIcon } from 'lucide-react';
import { type MouseEvent, useLayoutEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { FLOATING_GAP, fitIntoWindow } from '../../../ui/fitIntoWindow';
import { ModuleHeaderButton } from '../../../ui/ModuleHeaderButton';
import { Overlay } from '../../../ui/Overlay';
import type { UndoToastProps } from '../../boardProps';

/** Says what was changed and offers to take it back. How long it stays is its owner's business. */
export function UndoToast({ showUndoToast, ...props }: UndoToastProps) {
  return showUndoToast && <ShownToast {...props} />;
}

function ShownToast({
  setShowUndoToast,
  count,
  message,
  handleUndoAction,
  handleRedoAction,
  canUndo = true,
  canRedo = false,
}: Omit<UndoToastProps, 'showUndoToast'>) {
  const { t } = useTranslation();
  const ref = useRef<HTMLDivElement>(null);

  useLayoutEffect(() => {
    const place = () => ref.current && placeAboveBar(ref.current);
    // The browser lays out the page for the next frame by then, and not once more for this.
    const frame = requestAnimationFrame(place);
    window.addEventListener('resize', place);
    window.addEventListener('scroll', place);
    return () => {
      cancelAnimationFrame(frame);
      window.removeEventListener('resize', place);
      window.removeEventListener('scroll', place);
    };
  });

  return (
    <Overlay
      ref={ref}
      data-board-undo=""
      onMouseDown={keepFocus}
      className="fixed bottom-[max(1rem,env(safe-area-inset-bottom))] left-1/2 z-(--layer-undo) flex w-max max-w-[calc(100vw-24px)] -translate-x-1/2 items-center gap-1 rounded-inner border border-line bg-raised py-1 ps-4 pe-1 text-ink text-note shadow-popover transition-[opacity,translate] duration-(--motion-enter) starting:translate-y-2 starting:opacity-0"
    >
      <span role="status" className="min-w-0 pe-2 wrap-anywhere">
        {message || t('pasteBoard.actions.deletedCount', { count })}
      </span>
      {canUndo && (
        <ModuleHeaderButton
          active
          className="h-11 px-3"
          onClick={(event) => press(event, handleUndoAction)}
        >
          {t('common.undo')}
        </ModuleHeaderButton>
      )}
      {canRedo && (
        <ModuleHeaderButton
          className="h-11 px-3"
          onClick={(event) => press(event, handleRedoAction)}
        >
          {t('common.redo')}
        </ModuleHeaderButton>
      )}
      <ModuleHeaderButton
        className="h-11 min-w-11"
        aria-label={t('common.close')}
        onClick={() => setShowUndoToast(false)}
      >
        <XIcon />
      </ModuleHeaderButton>
    </Overlay>
  );
}

let lastPressed: (() => void) | null = null;

/**
 * Each press changes the message and puts its buttons elsewhere, so the second click of a double one
 * may meet the button that would turn the first back.
 */
function press({ detail: clicks }: MouseEvent, act: () => void) {
  if (clicks > 1 && act !== lastPressed) return;
  lastPressed = act;
  act();
}

/**
 * A field that lost the focus would store its text, and that newer change would take the place of
 * the one that the message names before the press ends.
 */
function keepFocus(event: MouseEvent) {
  event.preventDefault();
  event.stopPropagation();
}

/** Whoever has just removed a card may go on writing. Without a bar in sight it stays at the bottom. */
function placeAboveBar(toast: HTMLElement) {
  // The large view's bar comes after the one that it stands in for.
  const bar = [...document.querySelectorAll('[data-board-bar]')].at(-1)?.getBoundingClientRect();
  const { offsetWidth: width, offsetHeight: height } = toast;
  const top = (bar?.top ?? 0) - height - FLOATING_GAP;
  const isInSight = bar && top > 0 && bar.top < window.innerHeight - height;
  const middle = isInSight ? bar.left + bar.width / 2 : window.innerWidth / 2;
  toast.style.bottom = isInSight ? `${window.innerHeight - bar.top + FLOATING_GAP}px` : '';
  toast.style.left = `${fitIntoWindow(middle - width / 2, width, window.innerWidth) + width / 2}px`;
}
