import { XIcon } from 'lucide-react';
import { type MouseEvent, useLayoutEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { FLOATING_GAP, fitIntoWindow } from '../../../ui/fitIntoWindow';
import { ModuleHeaderButton } from '../../../ui/ModuleHeaderButton';
import { Overlay } from '../../../ui/Overlay';
import { getBoardBarBox } from '../../getBoardBarBox';

type UndoToastProps = {
  showUndoToast: boolean;
  setShowUndoToast: (isShown: boolean) => void;
  count: number;
  message: string;
  handleUndoAction: () => void;
  handleRedoAction: () => void;
  canUndo?: boolean;
  canRedo?: boolean;
};

/** Says what was changed, and offers to undo it. The board decides how long it is shown. */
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
    // In the next frame the browser has laid out the page anyway, so measuring costs no extra layout.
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
 * A press on Undo changes the message and moves its buttons, so the second click of a double click may
 * hit Redo. Such a click counts only if it hits the same button as the first.
 */
function press({ detail: clicks }: MouseEvent, act: () => void) {
  if (clicks > 1 && act !== lastPressed) return;
  lastPressed = act;
  act();
}

/**
 * A text field that lost the focus would store its text. Undo would then revert that newer change
 * instead of the one that the message names.
 */
function keepFocus(event: MouseEvent) {
  event.preventDefault();
  event.stopPropagation();
}

/**
 * Places the message above the board's composer, so that the user can go on writing, or at the bottom
 * of the window if no composer is visible.
 */
function placeAboveBar(toast: HTMLElement) {
  const bar = getBoardBarBox();
  const { offsetWidth: width, offsetHeight: height } = toast;
  const top = (bar?.top ?? 0) - height - FLOATING_GAP;
  const isInSight = bar && top > 0 && bar.top < window.innerHeight - height;
  const middle = isInSight ? bar.left + bar.width / 2 : window.innerWidth / 2;
  toast.style.bottom = isInSight ? `${window.innerHeight - bar.top + FLOATING_GAP}px` : '';
  toast.style.left = `${fitIntoWindow(middle - width / 2, width, window.innerWidth) + width / 2}px`;
}
