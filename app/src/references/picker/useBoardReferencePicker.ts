import { useAsyncStickyState } from '../../hooks/useAsyncStickyState';
import type { BoardItem } from '../../records/card/boardItem';
import { BOARD_KEY } from '../../utils/boardSync';
import type { MentionSetters } from './mention';
import { useReferencePicker } from './useReferencePicker';

/**
 * The picker for all stored cards and tasks. It also returns the cards, so that its host can show their
 * titles.
 */
export function useBoardReferencePicker(setters: MentionSetters) {
  const [boardItems] = useAsyncStickyState<readonly BoardItem[]>(NO_CARDS, BOARD_KEY);
  return useReferencePicker(setters, boardItems);
}

const NO_CARDS: never[] = [];
