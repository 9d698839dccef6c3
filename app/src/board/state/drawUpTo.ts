import type { BoardItemId } from '../../records/card/boardItem';
import { idEquals } from '../../utils/taskIdentity';
import type { BoardViewState } from './useBoardView';

/**
 * Makes the list draw all cards up to this one. It draws only its first cards at the beginning, and
 * many pinned ones may stand before the one that is looked for.
 */
export function drawUpTo(id: BoardItemId | null, { sortedItems, shown, setShown }: BoardViewState) {
  const place = sortedItems.findIndex((item) => idEquals(item.id, id));
  if (place >= shown.count) setShown({ ...shown, count: place + 1 });
}
