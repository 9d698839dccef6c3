import { useState } from 'react';
import type { TaskId } from '../../records/task/task';
import type { SubtaskEditing } from '../pieces/SubtaskList';
import { getEditText } from './getEditText';

/** One step of a task at a time, whose text stays in its editor until it is stored. */
export function useSubtaskEditing(
  mentionKey: string,
  save: (id: TaskId, edited: string, isBlur: boolean) => boolean,
): SubtaskEditing {
  const [edited, setEdited] = useState<{ id: TaskId; text: string } | null>(null);
  return {
    id: edited?.id ?? null,
    text: edited?.text ?? '',
    onStart: (subtask) => setEdited({ id: subtask.id, text: getEditText(subtask) }),
    onChange: (text) => setEdited((edited) => edited && { ...edited, text }),
    onSave: (isBlur) => {
      if (edited && save(edited.id, edited.text, isBlur)) setEdited(null);
    },
    onCancel: () => setEdited(null),
    mentionKey,
  };
}
