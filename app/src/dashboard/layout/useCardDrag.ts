import { type DragEvent, useRef, useState } from 'react';
import { setSortDragData } from '../../hooks/drag/taskDragData';
import { useStableFunctions } from '../../hooks/useStableFunctions';
import type { ModuleId } from '../../ui/moduleProps';

/** A card that is dragged onto another one changes places with it. */
export function useCardDrag(swap: (dragged: ModuleId, over: ModuleId) => void) {
  const [draggedId, setDraggedId] = useState<ModuleId | null>(null);
  const [overId, setOverId] = useState<ModuleId | null>(null);
  const isAway = useRef(false);

  const handlers = useStableFunctions({
    handleCardDragStart(event: DragEvent<HTMLElement>, id: ModuleId) {
      setSortDragData(event);
      event.dataTransfer.setData('text/plain', '');
      event.dataTransfer.setData('text/uri-list', '');
      hideDragImage(event.dataTransfer);
      isAway.current = false;
      setDraggedId(id);
    },

    handleCardDragEnter: (id: ModuleId) => setOverId(draggedId && id !== draggedId ? id : null),

    handleCardDragEnd() {
      if (draggedId && overId && !isAway.current) swap(draggedId, overId);
      setDraggedId(null);
      setOverId(null);
    },
  });

  /** The browser leaves what it was over when Escape ends a drag, and before a drop it comes back. */
  const follow = {
    onDragLeave() {
      isAway.current = true;
    },
    onDragOver(event: DragEvent) {
      isAway.current = false;
      if (draggedId) event.preventDefault();
    },
  };

  return { draggedId, overId, follow, ...handlers };
}

/** The card itself shows that it is dragged. */
function hideDragImage(dataTransfer: DataTransfer) {
  const image = document.createElement('div');
  image.style.cssText = 'position:fixed;inset:-9999px auto auto -9999px;width:1px;height:1px';
  document.body.append(image);
  dataTransfer.setDragImage(image, 0, 0);
  requestAnimationFrame(() => image.remove());
}
