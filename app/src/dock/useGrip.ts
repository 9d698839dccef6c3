/*
 * Adds the logo's own press, click and key handling to `useDockDrag`, and shares its `press` and
 * `isClickSpent` refs, so that Escape can end a press that the pointer still holds.
 */
import type { KeyboardEvent, PointerEvent } from 'react';
import { sendEdgeDockAction } from '../bridge/sendEdgeDockAction';
import { useKeyDown } from '../hooks/useKeyDown';
import { useDockDrag } from './useDockDrag';

/** The logo: a click opens the main window, a drag moves the dock, arrow keys choose an edge. */
export function useGrip() {
  const drag = useDockDrag(Math.hypot, () => {
    void sendEdgeDockAction({ action: 'drag-start', allowDetach: true });
  });

  useKeyDown((event) => {
    if (event.key !== 'Escape' || event.defaultPrevented || event.isComposing) return;
    // The button is still down, and its release may yet fire a click, which must not open the main
    // window.
    if (drag.press.current) drag.isClickSpent.current = true;
    if (drag.press.current?.hasStarted) drag.end('drag-cancel');
    else void sendEdgeDockAction({ action: 'collapse' });
    drag.press.current = null;
  });

  return {
    ...drag.handlers,
    onPointerDown(event: PointerEvent<HTMLElement>) {
      if (event.button !== 0) return;
      event.preventDefault();
      // Captured before the drag starts, so that a quick first movement off the logo is still
      // reported to it.
      event.currentTarget.setPointerCapture(event.pointerId);
      drag.begin(event);
    },
    onClick({ detail }: { detail: number }) {
      // A click from the keyboard has a `detail` of 0 and is let through even if an earlier drag
      // left the flag set.
      const isByPointer = detail !== 0;
      if (!isByPointer || !drag.isClickSpent.current) void window.desktopBridge?.widgetOpenMain?.();
    },
    onKeyDown(event: KeyboardEvent) {
      const side = SIDES[event.key];
      if (!side) return;
      event.preventDefault();
      void sendEdgeDockAction({ action: 'placement', side });
    },
  };
}

const SIDES: Partial<Record<string, 'top' | 'left' | 'right'>> = {
  ArrowUp: 'top',
  ArrowLeft: 'left',
  ArrowRight: 'right',
};
