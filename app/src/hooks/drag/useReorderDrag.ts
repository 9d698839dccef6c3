import { type DragEvent, useRef } from 'react';

export type StopPropagation = { start?: boolean; enter?: boolean; end?: boolean };

type ReorderDrag<Item> = {
  /** Lets the caller add its own data to the drag. */
  onDragStartData?: (event: DragEvent<HTMLElement>, item: Item, index: number) => void;
  onDragOverIndexChange?: (index: number | null) => void;
  onReorder: (move: { fromIndex: number; toIndex: number; item: Item }) => void;
  stopPropagation?: StopPropagation;
};

/** Lets the user sort a list by dragging. An item moves to the place that the drag entered last. */
export function useReorderDrag<Item>({
  onDragStartData,
  onDragOverIndexChange,
  onReorder,
  stopPropagation = {},
}: ReorderDrag<Item>) {
  const source = useRef<{ index: number; item: Item }>(null);
  const target = useRef<number>(null);

  const resetDragState = () => {
    source.current = null;
    target.current = null;
  };

  return {
    handleDragStart(event: DragEvent<HTMLElement>, index: number, item: Item) {
      if (stopPropagation.start) event.stopPropagation();
      source.current = { index, item };
      onDragStartData?.(event, item, index);
    },
    /** `index` is null while the drag is over something that is no place in this list. */
    handleDragEnter(event: DragEvent, index: number | null) {
      if (stopPropagation.enter) event.stopPropagation();
      event.preventDefault();
      if (!source.current || index === null) return;
      target.current = index;
      onDragOverIndexChange?.(index);
    },
    handleDragEnd(event: DragEvent) {
      if (stopPropagation.end) event.stopPropagation();
      const from = source.current;
      const toIndex = target.current;
      resetDragState();
      onDragOverIndexChange?.(null);
      if (!from || toIndex === null || toIndex === from.index) return;
      onReorder({ fromIndex: from.index, toIndex, item: from.item });
    },
    resetDragState,
  };
}
