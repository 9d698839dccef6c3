import type { RefObject } from 'react';
import { useKeyDown } from '../../hooks/useKeyDown';
import { isTextEntryTarget } from '../../writing/isTextEntryTarget';

/**
 * Moves the focus between cards with the arrow keys, since Tab switches the board's tabs: Down and
 * Up lead into the list and from card to card, Left and Right through the buttons of a card.
 */
export function useCardKeys(surfaceRef: RefObject<HTMLElement | null>, isDetail: boolean) {
  const press = (event: KeyboardEvent) => {
    const { target, key, shiftKey, ctrlKey, altKey, metaKey } = event;
    const surface = surfaceRef.current;
    const isTaken = event.defaultPrevented || shiftKey || ctrlKey || altKey || metaKey;
    if (isDetail || isTaken || !(target instanceof HTMLElement) || isTextEntryTarget(target))
      return;
    // An open menu uses these keys itself.
    if (!surface?.contains(target) || target.closest('[popover]')) return;
    const next = findNext(surface, target, key);
    if (!next) return;
    event.preventDefault();
    next.closest(CARD)?.scrollIntoView({ block: 'nearest', behavior: 'instant' });
    next.focus({ preventScroll: true });
  };
  useKeyDown(press, { target: document });
}

const CARD = 'article[id]';
const CONTROL = 'button:enabled, a[href], input:enabled';

function findNext(surface: HTMLElement, from: HTMLElement, key: string): HTMLElement | null {
  const step = { ArrowDown: 1, ArrowRight: 1, ArrowUp: -1, ArrowLeft: -1 }[key];
  if (!step) return null;
  const cards = [...surface.querySelectorAll<HTMLElement>(CARD)];
  const card = from.closest<HTMLElement>(CARD);
  const isSideways = key === 'ArrowRight' || key === 'ArrowLeft';
  if (card && isSideways) {
    const controls = [...card.querySelectorAll<HTMLElement>(CONTROL)];
    return controls[controls.indexOf(from) + step] ?? null;
  }
  if (isSideways) return null;
  if (card) return findEntrance(cards[cards.indexOf(card) + step]);
  const list = surface.querySelector('[data-scroll-axis]')?.getBoundingClientRect();
  const shown = cards.filter((card) => {
    const { top, bottom } = card.getBoundingClientRect();
    return list && bottom > list.top && top < list.bottom;
  });
  return findEntrance(shown.at(step > 0 ? 0 : -1));
}

/** The card's menu button or, while cards are selected, the button that selects it. */
function findEntrance(card: HTMLElement | undefined): HTMLElement | null {
  const find = (control: string) => card?.querySelector<HTMLElement>(control);
  return find('[data-board-item-menu]') ?? find('button') ?? null;
}
