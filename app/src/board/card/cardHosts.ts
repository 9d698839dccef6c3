import type { ReactNode } from 'react';
import type { BoardItemId } from '../../records/card/boardItem';

/** Told to the window whenever a card has come to another place, with its host. */
export const CARD_RELOCATED = 'tavrin-board-card-relocated';

/** A card that leaves its place may come up in another one, at most this long after the one before it. */
const GRACE_MS = 500;

type CardHost = {
  host: HTMLElement;
  group: CardGroup;
  element: ReactNode;
  /** None while the card waits in the parking place. */
  slot: HTMLElement | null;
  removal?: ReturnType<typeof setTimeout>;
};

/** Cards that are drawn together, so that a change among them looks through none of the others. */
export type CardGroup = {
  name: number;
  cards: Map<string, CardHost>;
  draw: () => void;
};

const GROUP_SIZE = 32;

export type CardHosts = ReturnType<typeof createCardHosts>;

/**
 * Each card is drawn into an element of its own, and that element moves from slot to slot: between
 * columns, into the large view and back. So whatever plays in the card goes on.
 */
export function createCardHosts(getParking: () => HTMLElement | null) {
  const hosts = new Map<string, CardHost>();
  const groups: CardGroup[] = [];
  let isShown = false;
  let lastAttached = 0;
  let draw = () => {};

  return {
    groups,

    /** While the board is drawn for the first time, its cards are drawn along with it, piece by piece. */
    announce(itemId: BoardItemId, element: ReactNode) {
      if (isShown) return;
      const id = String(itemId);
      Object.assign(hosts.get(id) ?? add(id), { element, slot: null });
    },

    follow(listener: () => void) {
      draw = listener;
      isShown = true;
      // Some may have been announced for a board that looked different before it was there.
      for (const [id, { slot }] of hosts) if (!slot) remove(id);
      draw();
    },

    attach(itemId: BoardItemId, slot: HTMLElement, element: ReactNode) {
      const id = String(itemId);
      const card = hosts.get(id) ?? add(id);
      clearTimeout(card.removal);
      lastAttached = performance.now();
      Object.assign(card, { slot, element });
      if (slot.parentElement) moveChildrenAlive(slot.parentElement);
      move(card.host, slot);
      window.dispatchEvent(new CustomEvent(CARD_RELOCATED, { detail: { host: card.host } }));
      card.group.draw();
    },

    update(itemId: BoardItemId, slot: HTMLElement, element: ReactNode) {
      const card = hosts.get(String(itemId));
      if (card?.slot !== slot || card.element === element) return;
      card.element = element;
      card.group.draw();
    },

    detach(itemId: BoardItemId, slot: HTMLElement) {
      const id = String(itemId);
      const card = hosts.get(id);
      // A newer slot may have taken the card already.
      if (card?.slot !== slot) return;
      card.slot = null;
      const parking = getParking();
      if (parking?.isConnected && card.host.isConnected) move(card.host, parking);
      removeLater(id, card, GRACE_MS);
    },

    clear() {
      for (const { removal } of hosts.values()) clearTimeout(removal);
    },
  };

  function add(id: string): CardHost {
    const host = document.createElement('div');
    getParking()?.append(host);
    const card = { host, group: findGroup(), element: null, slot: null };
    card.group.cards.set(id, card);
    hosts.set(id, card);
    return card;
  }

  /** A card stays in its group, since it would be drawn anew in another one. */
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
      // A large view fills up step by step, and this card's turn may still come.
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
  if (host.isConnected && place.isConnected) place.moveBefore(host, null);
  else place.append(host);
}

/**
 * React brings children into a new order by inserting them again, which starts every frame in them
 * anew. Their parent learns to move them instead.
 */
function moveChildrenAlive(parent: HTMLElement) {
  if (Object.hasOwn(parent, 'insertBefore')) return;
  const { insertBefore, appendChild } = parent;
  const isHere = (node: Node) => node.parentNode === parent && parent.isConnected;
  parent.insertBefore = (node, next) => {
    if (!isHere(node)) return insertBefore.call(parent, node, next) as typeof node;
    parent.moveBefore(node, next);
    return node;
  };
  parent.appendChild = (node) => {
    if (!isHere(node)) return appendChild.call(parent, node) as typeof node;
    parent.moveBefore(node, null);
    return node;
  };
}
