import type { ComponentProps, SyntheticEvent } from 'react';
import { createPortal } from 'react-dom';

type OverlayProps = ComponentProps<'div'> & { place?: Element };

/** Renders its children over the page. Presses and keys in it do not reach the card that opened it. */
export function Overlay({ place = document.body, ...props }: OverlayProps) {
  return createPortal(<div {...KEPT_FROM_THE_OPENER} {...props} />, place);
}

// React passes events on to parent components, even if their elements are elsewhere on the page.
const stop = (event: SyntheticEvent) => event.stopPropagation();
const KEPT_FROM_THE_OPENER = {
  onPointerDown: stop,
  onMouseDown: stop,
  onTouchStart: stop,
  onClick: stop,
  onDoubleClick: stop,
  onContextMenu: stop,
  onKeyDown: stop,
  onKeyUp: stop,
  onPaste: stop,
};
