import { type ComponentProps, useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react';
import { useModal } from '../hooks/useModal';
import { Overlay } from './Overlay';
import { PreviewBackdrop } from './PreviewBackdrop';
import { usePresenceTransition } from './usePresenceTransition';

type DialogProps = ComponentProps<'div'> & {
  isOpen: boolean;
  onClose: () => void;
  /** Not where a stray key would interrupt a longer text. */
  closesOnEscape?: boolean;
};

/** The frame of every dialog. `aria-label` or `aria-labelledby` names it; `autoFocus` inside holds. */
export function Dialog({
  isOpen,
  onClose,
  closesOnEscape = true,
  className = '',
  ...props
}: DialogProps) {
  const { renderedId, overlayRef } = usePresenceTransition(isOpen || null, () => null);
  useModal(isOpen, overlayRef);
  const isShown = isOpen && renderedId !== null;
  const pressedInside = useRef(false);
  const firstFocus = useRef<HTMLElement>(null);

  useLayoutEffect(() => {
    const panel = overlayRef.current;
    if (!isShown || !panel) return;
    // A field takes the focus only when it comes, and it stays in a dialog that is called back.
    for (const target of [firstFocus.current, panel]) {
      if (!panel.contains(document.activeElement)) target?.focus();
    }
    firstFocus.current = document.activeElement as HTMLElement | null;
  }, [isShown, overlayRef]);

  const closeOnEscape = useEffectEvent((event: KeyboardEvent) => {
    const taken = event.defaultPrevented || event.isComposing;
    // A dialog above has made this one inert.
    if (event.key !== 'Escape' || taken || overlayRef.current?.closest('[inert]')) return;
    event.preventDefault();
    if (closesOnEscape) onClose();
  });
  useEffect(() => {
    if (!isShown) return;
    // React has listened here since the overlay came, so a field inside may use the key first.
    document.body.addEventListener('keydown', closeOnEscape);
    return () => document.body.removeEventListener('keydown', closeOnEscape);
  }, [isShown]);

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
        // Marking a text may end outside the panel; that is no wish to close it.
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
