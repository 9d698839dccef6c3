import { useAsyncStickyState } from '../../hooks/useAsyncStickyState';
import type { BoardItem } from '../../records/card/boardItem';
import { BOARD_KEY } from '../../utils/boardSync';
import type { MentionSetters } from './mention';
import { useReferencePicker } from './useReferencePicker';

/** The picker over all that is stored. Its host also gets the cards, to name those it links. */
export function useBoardReferencePicker(setters: MentionSetters) {
  const [boardItems] = useAsyncStickyState<readonly BoardItem[]>(NO_CARDS, BOARD_KEY);
  return useReferencePicker(setters, boardItems);
}

const NO_CARDS: never[] = [];
