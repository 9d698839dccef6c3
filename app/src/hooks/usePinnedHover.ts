/*
 * Keeps a hovered and a pinned item apart and selects the hovered one first. The handlers also
 * remember the last kind of pointer, since a finger's press brings mouse and focus events that
 * must not count as hovering.
 */
import {
  type FocusEvent,
  type KeyboardEvent,
  type MouseEvent,
  type PointerEvent,
  useRef,
  useState,
} from 'react';

/** A press pins an item. While another one is hovered, that one is selected instead. */
export function usePinnedHover<Id>() {
  const [hovered, hover] = useState<Id | null>(null);
  const [pinned, pin] = useState<Id | null>(null);
  const [touch, setTouch] = useState(false);
  // Empty until a pointer is used, and again after a blur.
  const pointer = useRef('');

  const close = () => {
    hover(null);
    pin(null);
  };
  const select = (id: Id) => {
    hover(null);
    pin(id);
  };
  const flip = (id: Id) => {
    // Otherwise an item that is unpinned under the mouse would stay selected as the hovered one.
    hover(null);
    pin((before) => (before === id ? null : id));
  };
  const toggle = (id: Id, isTouch = false) => {
    pointer.current = isTouch ? 'touch' : 'mouse';
    setTouch(isTouch);
    flip(id);
  };

  const events = (id: Id) => ({
    onPointerEnter: (event: PointerEvent) => {
      pointer.current = event.pointerType;
    },
    onPointerDown: (event: PointerEvent) => {
      pointer.current = event.pointerType || 'mouse';
      setTouch(pointer.current === 'touch');
    },
    // Browsers also fire mouse events for a finger's press.
    onMouseEnter: () => {
      if (pointer.current !== 'touch') hover(id);
    },
    onMouseLeave: () => hover(null),
    onFocus: ({ currentTarget }: FocusEvent) => {
      // A mouse press focuses the button too, but then the click alone decides.
      const byKeyboard = !pointer.current || currentTarget.matches(':focus-visible');
      if (pointer.current !== 'touch' && byKeyboard) hover(id);
    },
    onBlur: () => {
      hover(null);
      pointer.current = '';
    },
    onClick: (event: MouseEvent) => {
      event.stopPropagation();
      flip(id);
    },
    onKeyDown: (event: KeyboardEvent) => {
      if (event.key !== 'Escape') return;
      // Keeps a surrounding element that listens for Escape from closing as well.
      event.stopPropagation();
      close();
    },
  });

  return { selected: hovered ?? pinned, pinned, touch, close, select, toggle, events };
}
