import type { BoardItem } from '../../records/card/boardItem';
import type { MentionSetters } from './mention';
import { useMentionPicker } from './useMentionPicker';

/** The picker over all stored tasks, for a host that holds the cards. */
export function useReferencePicker(setters: MentionSetters, boardItems: readonly BoardItem[]) {
  return useMentionPicker(setters, boardItems, 'stored');
}
