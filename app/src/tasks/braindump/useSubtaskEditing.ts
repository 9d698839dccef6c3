/*
 * Holds one draft in state: starting on a step replaces it, typing changes its text, and
 * cancelling or a successful save clears it.
 */
import { useState } from 'react';
import type { TaskId } from '../../records/task/task';
import type { SubtaskEditing } from '../pieces/SubtaskList';
import { openDraft, saveDraft, type TextDraft } from '../pieces/textDraft';

/** One step of a task at a time, whose text stays in its editor until it is stored. */
export function useSubtaskEditing(
  mentionKey: string,
  save: (id: TaskId, edited: string, isBlur: boolean) => boolean,
): SubtaskEditing {
  const [edited, setEdited] = useState<(TextDraft & { id: TaskId }) | null>(null);
  return {
    id: edited?.id ?? null,
    text: edited?.text ?? '',
    caret: edited?.caret ?? null,
    onStart: (subtask, event) => setEdited({ id: subtask.id, ...openDraft(subtask, event) }),
    // With no draft open, a change leaves null, so no draft without an id can arise.
    onChange: (text) => setEdited((edited) => edited && { ...edited, text }),
    onSave(isBlur) {
      // If saveDraft answers false, the draft stays and so does the typed text.
      if (edited && saveDraft(edited, (text) => save(edited.id, text, isBlur))) setEdited(null);
    },
    onCancel: () => setEdited(null),
    mentionKey,
  };
}
