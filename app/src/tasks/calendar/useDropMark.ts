import { type DragEvent, useState } from 'react';
import { isInLowerHalf } from './changes/isInLowerHalf';

/** Shows where a dragged item would be put: above or below the one that it is held over. */
export function useDropMark() {
  const [mark, setMark] = useState<keyof typeof MARKS>('none');
  return {
    markClass: MARKS[mark],
    markHandlers: {
      onDragOver(event: DragEvent<HTMLElement>) {
        event.preventDefault();
        setMark(isInLowerHalf(event) ? 'below' : 'above');
      },
      onDragLeave(event: DragEvent<HTMLElement>) {
        if (hasLeft(event)) setMark('none');
      },
      // In the capture phase, because the element that takes the drop may stop the event.
      onDropCapture: () => setMark('none'),
    },
  };
}

/** Whether a drag has left the element, and not only moved to another part of it. */
export function hasLeft({ currentTarget, relatedTarget }: DragEvent): boolean {
  return !(relatedTarget instanceof Node && currentTarget.contains(relatedTarget));
}

const MARKS = {
  none: '',
  above: 'shadow-[inset_0_2px_var(--accent)]',
  below: 'shadow-[inset_0_-2px_var(--accent)]',
};
