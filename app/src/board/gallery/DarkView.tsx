/*
 * Provides the modal layer that the gallery and the lightbox share, with its own close button. It
 * takes the focus when it mounts, handles keys before its caller does and keeps them from the
 * React components around it. Other props pass through to `Overlay`, after the built-in ones, so a
 * caller's value wins.
 */
import { XIcon } from 'lucide-react';
import { type ComponentProps, type KeyboardEvent, useLayoutEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { useModal } from '../../hooks/useModal';
import { Overlay } from '../../ui/Overlay';

type DarkViewProps = ComponentProps<'div'> & { onClose: () => void };

/** A dark layer over the whole page, on which pictures are shown. */
export function DarkView({
  onClose,
  onKeyDown,
  className = '',
  children,
  ...props
}: DarkViewProps) {
  const { t } = useTranslation();
  const ref = useRef<HTMLDivElement>(null);
  useModal(true, ref, onClose);
  // Keys reach the handler below only while the focus is inside the layer. The negative `tabIndex`
  // makes the element focusable from code.
  useLayoutEffect(() => ref.current?.focus({ preventScroll: true }), []);

  return (
    <Overlay
      ref={ref}
      role="dialog"
      aria-modal="true"
      tabIndex={-1}
      className={`dark fixed inset-0 bg-black/95 text-ink outline-none backdrop-blur-xs transition-opacity starting:opacity-0 ${className}`}
      onKeyDown={(event: KeyboardEvent<HTMLDivElement>) => {
        // The board and dialogs below would react to the same keys: Escape would close them, too.
        event.stopPropagation();
        // The caller's handler runs for Escape too, after `onClose`, so it shouldn't close a
        // second time.
        if (event.key === 'Escape') onClose();
        onKeyDown?.(event);
      }}
      {...props}
    >
      {children}
      <button
        type="button"
        aria-label={t('common.close')}
        onClick={onClose}
        className={`${darkButtonClass} absolute end-4 top-4`}
      >
        <XIcon className="size-5" />
      </button>
    </Overlay>
  );
}

export const darkButtonClass =
  'press grid size-11 place-items-center rounded-full border border-white/25 bg-black/50 text-white hover:bg-black/80 disabled:opacity-30';
