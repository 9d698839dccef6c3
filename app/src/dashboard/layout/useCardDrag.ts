import { type DragEvent, useRef, useState } from 'react';
import { setSortDragData } from '../../hooks/drag/sortDragData';
import { useStableFunctions } from '../../hooks/useStableFunctions';
import type { ModuleId } from '../../records/layout/layoutItems';

type CardDrag = { draggedId: ModuleId | null; overId: ModuleId | null };

const IDLE: CardDrag = { draggedId: null, overId: null };

/** Lets the user drag a card onto another one, which swaps their places. */
export function useCardDrag(swap: (dragged: ModuleId, over: ModuleId) => void) {
  const [shown, show] = useState(IDLE);
  // The next event may come before this change is rendered.
  const current = useRef(IDLE);
  const isAway = useRef(false);
  const change = (next: CardDrag) => {
    current.current = next;
    show(next);
  };

  const handlers = useStableFunctions({
    handleCardDragStart(event: DragEvent<HTMLElement>, id: ModuleId) {
      setSortDragData(event);
      event.dataTransfer.setData('text/plain', '');
      event.dataTransfer.setData('text/uri-list', '');
      hideDragImage(event.dataTransfer);
      isAway.current = false;
      change({ draggedId: id, overId: null });
    },

    handleCardDragEnter(event: DragEvent<HTMLElement>, id: ModuleId) {
      event.preventDefault();
      const { draggedId, overId } = current.current;
      const next = draggedId && id !== draggedId ? id : null;
      if (next !== overId) change({ draggedId, overId: next });
    },

    handleCardDragEnd() {
      const { draggedId, overId } = current.current;
      if (draggedId && overId && !isAway.current) swap(draggedId, overId);
      change(IDLE);
    },
  });

  /** When Escape cancels a drag, its last event is `dragleave`. Before a drop, it is `dragover`. */
  const follow = {
    onDragLeave() {
      isAway.current = true;
    },
    onDragOver(event: DragEvent) {
      isAway.current = false;
      if (current.current.draggedId) event.preventDefault();
    },
  };

  return { ...shown, follow, ...handlers };
}

/** The browser shows no picture of the card, as the card itself shows that it is being dragged. */
function hideDragImage(dataTransfer: DataTransfer) {
  const image = document.createElement('div');
  image.style.cssText = 'position:fixed;inset:-9999px auto auto -9999px;width:1px;height:1px';
  document.body.append(image);
  dataTransfer.setDragImage(image, 0, 0);
  requestAnimationFrame(() => image.remove());
}
