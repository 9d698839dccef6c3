import { type ComponentProps, useLayoutEffect, useRef } from 'react';
import { useKeyDown } from '../hooks/useKeyDown';
import { useModal } from '../hooks/useModal';
import { Overlay } from './Overlay';
import { PreviewBackdrop } from './PreviewBackdrop';
import { usePresenceTransition } from './usePresenceTransition';

type DialogProps = ComponentProps<'div'> & {
  isOpen: boolean;
  onClose: () => void;
  /** False for dialogs with a longer text, which a stray key must not close. */
  closesOnEscape?: boolean;
};

/** The frame of all dialogs. Name it with `aria-label` or `aria-labelledby`. `autoFocus` inside works. */
export function Dialog({
  isOpen,
  onClose,
  closesOnEscape = true,
  className = '',
  ...props
}: DialogProps) {
  const { renderedId, overlayRef } = usePresenceTransition(isOpen || null, () => null);
  useModal(isOpen, overlayRef, onClose);
  const isShown = isOpen && renderedId !== null;
  const pressedInside = useRef(false);
  const firstFocus = useRef<HTMLElement>(null);

  useLayoutEffect(() => {
    const panel = overlayRef.current;
    if (!isShown || !panel) return;
    // `autoFocus` works only when a field is added, not when a closing dialog is opened again.
    for (const target of [firstFocus.current, panel]) {
      if (!panel.contains(document.activeElement)) target?.focus();
    }
    firstFocus.current = document.activeElement as HTMLElement | null;
  }, [isShown, overlayRef]);

  const closeOnEscape = (event: KeyboardEvent) => {
    const taken = event.defaultPrevented || event.isComposing;
    // This dialog is inert while another one lies above it.
    if (event.key !== 'Escape' || taken || overlayRef.current?.closest('[inert]')) return;
    event.preventDefault();
    if (closesOnEscape) onClose();
  };
  // React's handlers run first, so a field inside can use the key and call `preventDefault`.
  useKeyDown(closeOnEscape, { target: document.body, isOn: isShown });

  if (!renderedId) return null;
  return (
    <Overlay
      inert={!isOpen}
      className="fixed inset-0 z-(--layer-dialog) grid place-items-center p-4"
      onPointerDown={(event) => {
        event.stopPropagation();
        pressedInside.current = event.target !== event.currentTarget;
      }}
      onClick={(event) => {
        event.stopPropagation();
        // A drag that selects text may end outside the panel, and must not close the dialog.
        if (event.target === event.currentTarget && !pressedInside.current) onClose();
      }}
    >
      <PreviewBackdrop active={isOpen} className="backdrop-blur-xs" />
      <div
        ref={overlayRef}
        role="dialog"
        aria-modal="true"
        tabIndex={-1}
        className={`dialog-panel ${className}`}
        {...props}
      />
    </Overlay>
  );
}
