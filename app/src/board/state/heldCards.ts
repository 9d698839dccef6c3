import { useSyncExternalStore } from 'react';
import type { BoardItem, BoardItemId } from '../../records/card/boardItem';
import { getItemPartition, withItemPartition } from '../../records/card/itemPartition';
import { readTrashedCards } from '../../storage/board/trashedCards';
import { idEquals } from '../../utils/taskIdentity';

let held: readonly BoardItem[] = [];
const released = new Set<string>();
const listeners = new Set<() => void>();
const forms = new Set<(ids: readonly BoardItemId[]) => void>();

/**
 * Keeps the card on the screen while somebody writes in it, whatever other devices and programs do with
 * it. The answer lets it go.
 */
export function holdCard(item: BoardItem): () => void {
  released.delete(String(item.id));
  change([...held, item]);
  return () => change(held.filter((other) => other !== item));
}

/**
 * Lets cards go that are about to be deleted or put elsewhere in this window. An open form is stored with its
 * card, where half-written thoughts wait, too.
 */
export function releaseCards(ids: readonly BoardItemId[]) {
  for (const close of forms) close(ids);
  for (const id of ids) released.add(String(id));
  change(held.filter(({ id }) => !isReleased(id)));
}

/** Calls back with the cards that are let go, while they are still there. */
export function listenToReleases(close: (ids: readonly BoardItemId[]) => void): () => void {
  forms.add(close);
  return () => void forms.delete(close);
}

export const isReleased = (id: BoardItemId) => released.has(String(id));

export const useHeldCards = () => useSyncExternalStore(subscribe, () => held);

/** The cards as the board shows them: a held one stays in its list, and one that was deleted is there. */
export function keepHeldCard(
  items: readonly BoardItem[],
  card: BoardItem,
  activeTab: string,
): readonly BoardItem[] {
  const place = items.findIndex(({ id }) => idEquals(id, card.id));
  const stored = items[place];
  // Its copy in the trash has what another window wrote before it deleted the card.
  if (!stored) return [readTrashedCards().get(String(card.id)) ?? card, ...items];
  const partition = getItemPartition(card);
  // Where its tab was renamed, the board shows the new one, and the card is in it.
  const isMoved = partition === activeTab && getItemPartition(stored) !== partition;
  const isArchived = Boolean(stored.archivedAt) !== Boolean(card.archivedAt);
  if (!isMoved && !isArchived) return items;
  const kept = { ...stored, archivedAt: card.archivedAt ?? null };
  return items.with(place, isMoved ? withItemPartition(kept, partition) : kept);
}

function change(next: readonly BoardItem[]) {
  held = next;
  for (const listener of listeners) listener();
}

function subscribe(listener: () => void) {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}
