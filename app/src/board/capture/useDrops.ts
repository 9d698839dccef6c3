import { type RefObject, useEffect, useEffectEvent, useRef, useState } from 'react';
import { isTextEntryTarget } from '../../writing/isTextEntryTarget';
import { acceptsBoardDrop, type Captured, readDrop } from './capturedContent';

type DropOptions = {
  surfaceRef: RefObject<HTMLElement | null>;
  isShut: boolean;
  onDrop: (captured: Captured) => void;
};

/**
 * Puts everything on the board that is dropped on the page from outside and that nothing else
 * takes. Returns whether something like that is being dragged over the page.
 */
export function useDrops({ surfaceRef, isShut, onDrop }: DropOptions): boolean {
  const [isDraggingOver, setDraggingOver] = useState(false);
  /**
   * The element that the drag has entered last. A drag enters the next element before it leaves the
   * former one, so only leaving this one ends it.
   */
  const entered = useRef<EventTarget | null>(null);
  /**
   * Whether the drag began on this page. Its cards, tabs, tasks and texts are on the board already,
   * or do not belong there.
   */
  const isFromPage = useRef(false);

  const isWelcome = ({ dataTransfer, target, defaultPrevented }: DragEvent) => {
    if (isShut || isFromPage.current || defaultPrevented || !acceptsBoardDrop(dataTransfer)) {
      return false;
    }
    const isFile = dataTransfer?.types.includes('Files');
    // Text fields take dropped texts themselves, but no files.
    return !surfaceRef.current?.closest('[inert]') && (isFile || !isTextEntryTarget(target));
  };

  const hear = useEffectEvent((event: DragEvent) => {
    const { type, target, dataTransfer } = event;
    if (type === 'dragleave') {
      if (target === entered.current) setDraggingOver(false);
      return;
    }
    if (type === 'dragenter') entered.current = target;
    const isTaken = isWelcome(event);
    setDraggingOver(isTaken && type !== 'drop');
    if (isTaken) event.preventDefault();
    else if (dataTransfer?.types.includes('Files') && !event.defaultPrevented) {
      // Otherwise the browser would leave this page and open the file.
      event.preventDefault();
      dataTransfer.dropEffect = 'none';
    }
    if (isTaken && type === 'drop' && dataTransfer) onDrop(readDrop(dataTransfer));
  });
  useEffect(() => {
    const life = new AbortController();
    const { signal } = life;
    const listener = (event: DragEvent) => hear(event);
    for (const type of ['dragenter', 'dragover', 'dragleave', 'drop'] as const) {
      window.addEventListener(type, listener, { signal });
    }
    let timer = 0;
    const mark = ({ type }: DragEvent) => {
      clearTimeout(timer);
      const isFrom = type === 'dragstart';
      // Reset after the event, since other listeners of the drop still need to know.
      if (isFrom) isFromPage.current = true;
      else
        timer = window.setTimeout(() => {
          isFromPage.current = false;
        });
    };
    for (const type of ['dragstart', 'dragend', 'drop'] as const) {
      window.addEventListener(type, mark, { signal, capture: true });
    }
    return () => life.abort();
  }, []);
  return isDraggingOver;
}
