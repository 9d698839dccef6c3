import type { ComponentProps, SyntheticEvent } from 'react';
import { createPortal } from 'react-dom';

type OverlayProps = ComponentProps<'div'> & { place?: Element };

/** Lies over the page, outside the card that opened it, which hears of no press or key in it. */
export function Overlay({ place = document.body, ...props }: OverlayProps) {
  return createPortal(<div {...KEPT_FROM_THE_OPENER} {...props} />, place);
}

// React lets events rise through the components, wherever their elements are.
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
