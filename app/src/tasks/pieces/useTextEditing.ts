import { type ChangeEvent, type MouseEvent, useContext, useSyncExternalStore } from 'react';
import { asTaskList, type Task, type TaskId } from '../../records/task/task';
import { restoreSubtask } from '../../records/task/taskTree';
import { idEquals } from '../../utils/taskIdentity';
import { openText } from './textDrafts';
import { TextDraftsContext } from './useTextDrafts';

/** What is being written in a task, for the editor that shows it. */
export function useTextDraft(taskId: TaskId) {
  const drafts = useContext(TextDraftsContext);
  const draft = useSyncExternalStore(drafts.subscribe, () => drafts.get(taskId));
  return {
    draft,
    drafts,
    change: (text: string, caret: number | null) => drafts.change(taskId, text, caret),
    save: (isBlur: boolean) => drafts.save(taskId, isBlur),
    cancel: () => drafts.drop(taskId),
  };
}

/** For rows, which render again only when an editor opens or closes in them. */
export function useEditedPart(taskId: TaskId) {
  const drafts = useContext(TextDraftsContext);
  return useSyncExternalStore(drafts.subscribe, () => drafts.get(taskId)?.part);
}

/** How the fields of a task's text and of its steps are called for the reference picker. */
type MentionKeys = { text: string; step: string };

/** The editors of a task's text and of its steps, of which one is open at a time. */
export function useTextEditing(task: Task, mentionKeys: MentionKeys) {
  const { draft, drafts, change, save, cancel } = useTextDraft(task.id);
  const { part, record, text = '', caret } = draft ?? {};
  // Another window may have deleted the step. What was written in it stays in sight until it is stored.
  const steps = asTaskList(task.subtasks);
  const isDeleted =
    part === 'step' && text !== draft?.opened && !steps.some(({ id }) => idEquals(id, record?.id));

  return {
    part,
    save,
    startText: (event: MouseEvent) => drafts.open(openText(task.id, 'text', task, event)),
    textEditorProps: {
      autoFocus: true,
      initialCaretOffset: caret,
      value: text,
      onChange: ({ target }: ChangeEvent<HTMLTextAreaElement>) =>
        change(target.value, target.selectionStart),
      onSave: save,
      onCancel: cancel,
      'data-board-mention': mentionKeys.text,
    },
    subtaskEditing: {
      subtasks: isDeleted && record ? restoreSubtask(steps, record) : steps,
      editingId: part === 'step' && record ? record.id : null,
      editingText: text,
      onStartEdit: (event: MouseEvent, subtask: Task) =>
        drafts.open(openText(task.id, 'step', subtask, event)),
      onEditTextChange: change,
      onSaveEdit: save,
      onCancelEdit: cancel,
      editInputProps: { initialCaretOffset: caret, 'data-board-mention': mentionKeys.step },
    },
  };
}
