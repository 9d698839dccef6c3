import { type Deletion, trashBoardItems } from '../storage/board/trashBoardItems';
import { deleteOrAsk } from './deleteOrAsk';

/** Moves cards to the trash, or deletes them for good where that has no room and the user agrees. */
export const deleteCards = (deletion: Deletion) =>
  deleteOrAsk(
    () => trashBoardItems(deletion),
    () => trashBoardItems({ ...deletion, isForGood: true }),
  );
