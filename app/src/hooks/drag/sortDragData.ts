import type { DragEvent } from 'react';

export const SORT_DRAG_MIME = 'application/x-tavrin-sort-drag';

/** Marks a drag that only sorts a list, so that nothing outside the list accepts it. */
export function setSortDragData({ dataTransfer }: DragEvent<HTMLElement>) {
  if (!dataTransfer) return;
  dataTransfer.setData(SORT_DRAG_MIME, '1');
  dataTransfer.effectAllowed = 'move';
}
