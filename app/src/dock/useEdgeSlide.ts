import type { MouseEvent, PointerEvent } from 'react';
import { sendEdgeDockAction } from '../bridge/sendEdgeDockAction';
import { useDockDrag } from './useDockDrag';

/** Lets the user slide the rail along its edge by any part of it except the logo. */
export function useEdgeSlide() {
  const drag = useDockDrag(
    (_x, y) => Math.abs(y),
    (offsetY) => void sendEdgeDockAction({ action: 'edge-slide-start', offsetY }),
  );
  return {
    ...drag.handlers,
    onPointerDown(event: PointerEvent<HTMLElement>) {
      drag.isClickSpent.current = false;
      const isOnGrip = (event.target as Element).closest('.edge-grip');
      if (event.button === 0 && !isOnGrip) drag.begin(event);
    },
    /** Stops the click after a drag before it reaches the button below the pointer. */
    onClickCapture(event: MouseEvent) {
      if (!drag.isClickSpent.current || event.detail === 0) return;
      drag.isClickSpent.current = false;
      event.stopPropagation();
    },
  };
}
