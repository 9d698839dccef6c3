import type { BoardItemId } from '../../records/card/boardItem';
import { idEquals } from '../../utils/taskIdentity';
import type { BoardViewState } from './useBoardView';

/**
 * Makes the list draw all cards up to this one. It draws only its first cards at the beginning, and
 * many pinned ones may stand before the one that is looked for.
 */
export function drawUpTo(
  id: BoardItemId | null,
  { sortedItems, visibleItems, shown, setShown }: BoardViewState,
) {
  const place = sortedItems.findIndex((item) => idEquals(item.id, id));
  if (place >= visibleItems.length) setShown({ ...shown, count: Math.max(shown.count, place + 1) });
}
