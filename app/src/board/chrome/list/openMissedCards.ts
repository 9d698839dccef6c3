import { CARD_INTERACTIVE_SELECTOR } from '../../card/BoardCard';

/**
 * Listens to a list of cards. The first press of a double click may close the form of another card, and so move the
 * pressed card away from the second one. That card opens all the same.
 */
export function openMissedCards(list: HTMLElement | null) {
  if (!list) return;
  const ending = new AbortController();
  let pressed: Element | null = null;
  const press = ({ target, detail }: MouseEvent) => {
    if (detail !== 1) return;
    const isButton = (target as Element).closest(CARD_INTERACTIVE_SELECTOR);
    pressed = isButton ? null : (target as Element).closest('article');
  };
  const open = ({ target }: MouseEvent) => {
    if (!pressed?.isConnected || pressed.contains(target as Node)) return;
    pressed.dispatchEvent(new MouseEvent('dblclick', { bubbles: true, detail: 2 }));
  };
  list.addEventListener('mousedown', press, ending);
  list.addEventListener('dblclick', open, ending);
  return () => ending.abort();
}
