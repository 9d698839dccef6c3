import { type RefObject, useEffect, useEffectEvent, useRef, useState } from 'react';
import { isTextEntryTarget } from '../../services/isTextEntryTarget';
import { acceptsBoardDrop, type Captured, readDrop } from './capturedContent';

type DropOptions = {
  surfaceRef: RefObject<HTMLElement | null>;
  isShut: boolean;
  onDrop: (captured: Captured) => void;
};

/**
 * Whatever is dropped anywhere on the page from outside, and that nothing else takes, goes onto the
 * board. Answers whether something of the kind is held over the page.
 */
export function useDrops({ surfaceRef, isShut, onDrop }: DropOptions): boolean {
  const [isDraggingOver, setDraggingOver] = useState(false);
  /** A drag enters the next element before it leaves the last one. */
  const entered = useRef<EventTarget | null>(null);
  /** Cards, tabs, tasks and words of this page are on the board already, or do not belong there. */
  const isFromPage = useRef(false);

  const isWelcome = ({ dataTransfer, target, defaultPrevented }: DragEvent) => {
    if (isShut || isFromPage.current || defaultPrevented || !acceptsBoardDrop(dataTransfer)) {
      return false;
    }
    const isFile = dataTransfer?.types.includes('Files');
    // What is dropped into a field is text for it.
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
      // The browser would open the file in place of the application.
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
      // Whoever takes the drop hears of it after this.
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
