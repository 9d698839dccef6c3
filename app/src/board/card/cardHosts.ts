import { type ReactElement, type RefObject, startTransition } from 'react';
import type { BoardItemId } from '../../records/card/boardItem';

/** Event on the window after a card was moved to another place. Its detail holds the card's element. */
export const CARD_RELOCATED = 'tavrin-board-card-relocated';

/**
 * A card without a slot is kept this long after any card has last got one, since it may still get
 * another slot itself.
 */
const GRACE_MS = 500;

export type CardElement = ReactElement<{ isEditing?: boolean }>;

type CardHost = {
  host: HTMLElement;
  group: CardGroup;
  element: CardElement | null;
  /** Null while the card is shown nowhere and waits in the hidden parking element. */
  slot: HTMLElement | null;
  removal?: ReturnType<typeof setTimeout>;
};

/** Cards that are drawn by one React component, so that a change in one group leaves out all others. */
export type CardGroup = {
  name: number;
  cards: Map<string, CardHost>;
  draw: () => void;
};

const GROUP_SIZE = 32;

export type CardHosts = ReturnType<typeof createCardHosts>;

/**
 * Each card is drawn into an element of its own, which is moved from slot to slot: between columns,
 * into the large view and back. So a player in the card goes on playing.
 */
export function createCardHosts(
  getParking: () => HTMLElement | null,
  isGrowing?: RefObject<boolean>,
) {
  const hosts = new Map<string, CardHost>();
  const groups: CardGroup[] = [];
  let isShown = false;
  let lastAttached = 0;
  let draw = () => {};

  return {
    groups,

    /**
     * Adds a card while the board is drawn for the first time. React then draws the cards along
     * with the board in small steps, instead of all at once afterwards.
     */
    announce(itemId: BoardItemId, element: CardElement) {
      if (isShown) return;
      const id = String(itemId);
      Object.assign(hosts.get(id) ?? add(id), { element, slot: null });
    },

    follow(listener: () => void) {
      draw = listener;
      isShown = true;
      // Removes cards that were announced but got no slot, since the board was drawn again without
      // them.
      for (const [id, { slot }] of hosts) if (!slot) remove(id);
      draw();
    },

    attach(itemId: BoardItemId, slot: HTMLElement, element: CardElement) {
      const id = String(itemId);
      if (!isGrowing?.current || hosts.has(id)) return place(id, slot, element);
      startTransition(() => place(id, slot, element));
      // Fast scrolling takes the card out of sight while it still fades in. The browser would then keep
      // the animation and check it in each frame.
      hosts.get(id)?.host.classList.add('*:transition-none');
    },

    update(itemId: BoardItemId, slot: HTMLElement, element: CardElement) {
      const card = hosts.get(String(itemId));
      if (card?.slot !== slot || card.element === element) return;
      card.element = element;
      card.group.draw();
    },

    detach(itemId: BoardItemId, slot: HTMLElement) {
      const id = String(itemId);
      const card = hosts.get(id);
      // Another slot may have taken the card already.
      if (card?.slot !== slot) return;
      card.slot = null;
      // Without a slot, the card doesn't hear that its form is closed. An expanded one would stay on the page, and
      // what is typed there would go nowhere.
      if (card.element?.props.isEditing) {
        card.element = null;
        card.group.draw();
      }
      const parking = getParking();
      if (parking?.isConnected && card.host.isConnected) move(card.host, parking);
      removeLater(id, card, GRACE_MS);
    },

    clear() {
      for (const { removal } of hosts.values()) clearTimeout(removal);
    },
  };

  function place(id: string, slot: HTMLElement, element: CardElement) {
    const card = hosts.get(id) ?? add(id);
    clearTimeout(card.removal);
    lastAttached = performance.now();
    Object.assign(card, { slot, element });
    if (slot.parentElement) moveChildrenAlive(slot.parentElement);
    move(card.host, slot);
    window.dispatchEvent(new CustomEvent(CARD_RELOCATED, { detail: { host: card.host } }));
    card.group.draw();
  }

  function add(id: string): CardHost {
    const host = document.createElement('div');
    getParking()?.append(host);
    const card = { host, group: findGroup(), element: null, slot: null };
    card.group.cards.set(id, card);
    hosts.set(id, card);
    return card;
  }

  /**
   * A group with room for another card. A card never changes its group, since React would have to
   * create it anew there.
   */
  function findGroup(): CardGroup {
    const open = groups.find(({ cards }) => cards.size < GROUP_SIZE);
    if (open) return open;
    const group = { name: groups.length, cards: new Map(), draw: () => {} };
    groups.push(group);
    draw();
    return group;
  }

  function removeLater(id: string, card: CardHost, delay: number) {
    card.removal = setTimeout(() => {
      // The large view gets its cards step by step: as long as others arrive, this one may still
      // follow.
      const rest = lastAttached + GRACE_MS - performance.now();
      if (rest > 0) return removeLater(id, card, rest);
      remove(id);
      card.host.remove();
      card.group.draw();
    }, delay);
  }

  function remove(id: string) {
    hosts.get(id)?.group.cards.delete(id);
    hosts.delete(id);
  }
}

function move(host: HTMLElement, place: HTMLElement) {
  if (host.isConnected && place.isConnected) moveAlive(place, host, null);
  else place.append(host);
}

/** The browser keeps the focus when an element moves, but a text that is edited loses the caret. */
function moveAlive(place: HTMLElement, node: Node, next: Node | null) {
  const field = document.activeElement;
  const selection =
    field instanceof HTMLElement && node.contains(field) && field.isContentEditable
      ? document.getSelection()
      : null;
  const { anchorNode, anchorOffset = 0, focusNode, focusOffset } = selection ?? {};
  place.moveBefore(node, next);
  if (anchorNode && focusNode) {
    selection?.setBaseAndExtent(anchorNode, anchorOffset, focusNode, focusOffset ?? 0);
  }
}

/**
 * React reorders children by inserting them again, which reloads every frame in them. This replaces
 * the parent's methods by some that move a child instead.
 */
function moveChildrenAlive(parent: HTMLElement) {
  if (Object.hasOwn(parent, 'insertBefore')) return;
  const { insertBefore, appendChild } = parent;
  const isHere = (node: Node) => node.parentNode === parent && parent.isConnected;
  parent.insertBefore = (node, next) => {
    if (!isHere(node)) return insertBefore.call(parent, node, next) as typeof node;
    moveAlive(parent, node, next);
    return node;
  };
  parent.appendChild = (node) => {
    if (!isHere(node)) return appendChild.call(parent, node) as typeof node;
    moveAlive(parent, node, null);
    return node;
  };
}
