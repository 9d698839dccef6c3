import type { BoardItem } from '../../records/card/boardItem';
import { stampBoardItems } from '../../utils/boardSync';
import { isOnItsWay, serializeBoardItems } from './serializeBoardItems';

/**
 * Notes in each changed card when its fields were changed, by which devices merge their changes. A
 * picture that is still being added gets these times once it can be stored.
 */
export function stampCards(
  before: readonly BoardItem[],
  next: readonly BoardItem[],
  history: boolean,
): readonly BoardItem[] {
  const stamped = stampBoardItems(serializeBoardItems(before), next, Date.now(), { history });
  return stamped.map((card, place) => (isOnItsWay(card) ? (next[place] as BoardItem) : card));
}
