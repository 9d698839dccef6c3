import type { BoardItem } from '../../records/card/boardItem';
import type { MentionSetters } from './mention';
import { useMentionPicker } from './useMentionPicker';

/** The picker for all stored tasks, and for the cards that its host has. */
export function useReferencePicker(setters: MentionSetters, boardItems: readonly BoardItem[]) {
  return useMentionPicker(setters, boardItems, 'stored');
}
