import { type ChangeEvent, type MouseEvent, useContext, useRef, useSyncExternalStore } from 'react';
import { asTaskList, type Task, type TaskId } from '../../records/task/task';
import { insertInPlace } from '../../records/task/taskTree';
import { idEquals } from '../../utils/taskIdentity';
import { openText } from './textDrafts';
import { TextDraftsContext } from './useTextDrafts';

/** The text that is being edited in a task, with the functions that its editor needs. */
export function useTextDraft(taskId: TaskId) {
  const drafts = useContext(TextDraftsContext);
  const draft = useSyncExternalStore(drafts.subscribe, () => drafts.get(taskId));
  return {
    draft,
    drafts,
    /** An editor that opens by itself, with a text that could not be stored, must not take the focus. */
    autoFocus: drafts.isWrittenHere(taskId),
    change: (text: string, caret: number | null) => drafts.change(taskId, text, caret),
    save: (isBlur: boolean) => drafts.save(taskId, isBlur),
    cancel: () => drafts.drop(taskId),
  };
}

/**
 * The part of a task that is being edited. A row that uses this renders again only when an editor
 * opens or closes in it, and not with every letter.
 */
export function useEditedPart(taskId: TaskId) {
  const drafts = useContext(TextDraftsContext);
  return useSyncExternalStore(drafts.subscribe, () => drafts.get(taskId)?.part);
}

/** The names by which the reference picker knows the fields for the text of a task and for its steps. */
type MentionKeys = { text: string; step: string };

/** The editors of a task's text and of its steps, of which one is open at a time. */
export function useTextEditing(task: Task, mentionKeys: MentionKeys) {
  const { draft, drafts, autoFocus, change, save, cancel } = useTextDraft(task.id);
  const { part, record, text = '', caret } = draft ?? {};
  const editor = useRef<HTMLTextAreaElement>(null);
  const open = (event: MouseEvent, part: 'text' | 'step', record: Task) => {
    // Without the focus, the keys that follow would set off shortcuts.
    if (!drafts.open(openText(task.id, part, record, event))) editor.current?.focus();
  };
  // If another window deletes the step that is being edited, it is still shown until its editor closes.
  const steps = asTaskList(task.subtasks);
  const isDeleted = part === 'step' && !steps.some(({ id }) => idEquals(id, record?.id));

  return {
    part,
    save,
    startText: (event: MouseEvent) => open(event, 'text', task),
    textEditorProps: {
      ref: editor,
      autoFocus,
      initialCaretOffset: caret,
      value: text,
      onChange: ({ target }: ChangeEvent<HTMLTextAreaElement>) =>
        change(target.value, target.selectionStart),
      onSave: save,
      onCancel: cancel,
      'data-board-mention': mentionKeys.text,
    },
    subtaskEditing: {
      subtasks: isDeleted && record ? insertInPlace(steps, record) : steps,
      editingId: part === 'step' && record ? record.id : null,
      editingText: text,
      onStartEdit: (event: MouseEvent, subtask: Task) => open(event, 'step', subtask),
      onEditTextChange: change,
      onSaveEdit: save,
      onCancelEdit: cancel,
      editInputProps: {
        ref: editor,
        autoFocus,
        initialCaretOffset: caret,
        'data-board-mention': mentionKeys.step,
      },
    },
  };
}
