import { type Deletion, trashBoardItems } from '../storage/board/trashBoardItems';
import { deleteOrAsk } from './deleteOrAsk';

/** Moves cards to the trash. If there is no room for that, asks whether to delete them for good. */
export const deleteCards = (deletion: Deletion) =>
  deleteOrAsk(
    () => trashBoardItems(deletion),
    () => trashBoardItems({ ...deletion, isForGood: true }),
  );
