/*
 * Turns clicks, arrow keys and mouse drags on a card's corner into new layouts. During a drag,
 * sizes are shown through `setLayout`, which records no undo step. Only the drop goes through
 * `editLayout`, with the layout from before the drag, so one undo reverts the whole drag.
 */
import { type PointerEvent, useState } from 'react';
import { usePressToDrag } from '../../hooks/drag/usePressToDrag';
import { useStableFunctions } from '../../hooks/useStableFunctions';
import { resizeCard, takeNextWidth } from '../../records/layout/cardSizes';
import type { Layout, ModuleId } from '../../records/layout/layoutItems';
import type { PlaySound } from '../../services/useSound';
import type { DashboardLayout } from './useDashboardLayout';

/** The card changes its size when the pointer has gone this part of the way to the next size. */
const EAGERNESS = 0.8;

type CardResize = Pick<DashboardLayout, 'layout' | 'setLayout' | 'editLayout'> & {
  playSound: PlaySound;
};

/** Lets the user drag a card's corner to resize it. A click on the corner sets the next width. */
export function useCardResize({ layout, setLayout, editLayout, playSound }: CardResize) {
  const [isResizing, setResizing] = useState(false);
  const press = usePressToDrag();
  const edit = (next: Layout, before = layout) => {
    editLayout(next, before);
    playSound('save');
  };

  const operations = useStableFunctions({
    cycleCardSize: (id: ModuleId) => edit(takeNextWidth(layout, id)),

    growCard(id: ModuleId, columns: number, rows: number) {
      const card = layout.find((item) => item.id === id);
      if (!card) return;
      const size = { colSpan: card.colSpan + columns, rowSpan: card.rowSpan + rows };
      edit(resizeCard(layout, id, size));
    },

    startCardResize(event: PointerEvent<HTMLElement>, id: ModuleId) {
      const card = layout.find((item) => item.id === id);
      const box = event.currentTarget.closest('[data-dashboard-card]')?.getBoundingClientRect();
      // Only the main mouse button starts a drag, not touch or a pen.
      if (!card || !box || event.pointerType !== 'mouse' || event.button !== 0) return;
      playSound('click');

      const { clientX, clientY } = event;
      // A card of 4 columns and 400 px gives 100 × 0.8 = 80 px. A pull of 40 px then rounds to 1
      // more column, and one of 130 px to 2.
      const column = (box.width / card.colSpan) * EAGERNESS;
      const row = (box.height / card.rowSpan) * EAGERNESS;
      // The distance counts from the press and is added to the card's size at that time, so
      // successive moves don't add up.
      const pullTo = (from: Layout, x: number, y: number) =>
        resizeCard(from, id, {
          colSpan: card.colSpan + Math.round((x - clientX) / column),
          rowSpan: card.rowSpan + Math.round((y - clientY) / row),
        });

      // The layout last handed to `setLayout`. `layout` itself remains the one from the press
      // during the whole drag.
      let shown = layout;
      const show = (next: Layout) => {
        if (next !== shown) setLayout(next);
        shown = next;
      };
      press.pull(event, {
        start() {
          setResizing(true);
          return {
            move: (x, y) => show(pullTo(shown, x, y)),
            drop(x, y) {
              const next = pullTo(layout, x, y);
              show(next);
              edit(next, layout);
            },
            // Puts back the layout from the press, without an undo step or a sound.
            cancel: () => show(layout),
          };
        },
        onEnd: () => setResizing(false),
      });
    },
  });

  return { isResizing, ...operations };
}
