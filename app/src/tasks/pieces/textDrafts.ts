import type { MouseEvent } from 'react';
import { getClickTextOffset } from '../../hooks/getClickTextOffset';
import type { Task, TaskId } from '../../records/task/task';
import { toEditedText } from '../../records/task/taskEdits';
import { formatDateDisplay } from '../../utils/dateUtils';

/** A text that the user is editing in a task. */
export type TextDraft = {
  taskId: TaskId;
  /** The task's own text, that of one of its steps, or its date in a field of its own. */
  part: 'text' | 'step' | 'date';
  /** The task or the step as it was when its editor opened. */
  record: Task;
  opened: string;
  text: string;
  caret: number | null;
};

/** Answers false when the text is not stored and its editor is to stay open. */
export type StoreDraft = (draft: TextDraft, isBlur: boolean) => boolean;

export type TextDrafts = ReturnType<typeof createTextDrafts>;

/** Holds the texts that the user is editing, one for each task. */
export function createTextDrafts(store: StoreDraft, kept: readonly TextDraft[] = []) {
  const drafts = new Map(kept.map((draft) => [String(draft.taskId), draft]));
  const listeners = new Set<() => void>();

  const get = (taskId: TaskId) => drafts.get(String(taskId)) ?? null;
  const set = (draft: TextDraft) => {
    drafts.set(String(draft.taskId), draft);
    tell();
  };
  const drop = (taskId: TaskId) => {
    if (drafts.delete(String(taskId))) tell();
  };
  /**
   * Stores an edited text. If the user changed nothing, nothing is stored, because another window
   * may have changed the text meanwhile.
   */
  const save = (taskId: TaskId, isBlur: boolean) => {
    const draft = get(taskId);
    const isSaved = !draft || draft.text === draft.opened || store(draft, isBlur);
    if (isSaved) drop(taskId);
    return isSaved;
  };

  return {
    subscribe(listener: () => void) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
    list: () => [...drafts.values()],
    get,
    /**
     * Opens an editor. If another one is still open in the same task, its text is stored first. If
     * that fails, it stays open.
     */
    open(draft: TextDraft) {
      if (save(draft.taskId, true)) set(draft);
    },
    change(taskId: TaskId, text: string, caret: number | null) {
      const draft = get(taskId);
      if (draft) set({ ...draft, text, caret });
    },
    save,
    drop,
  };

  function tell() {
    for (const listener of listeners) listener();
  }
}

/**
 * Opens the editor of a text with the caret where the user clicked. After a click beside the text,
 * or by keyboard, the caret stands between the text and its date.
 */
export function openText(
  taskId: TaskId,
  part: 'text' | 'step',
  record: Task,
  click: MouseEvent,
): TextDraft {
  const text = toEditedText(record);
  const clicked = getClickTextOffset(click, text);
  const isBeside =
    clicked === null || (clicked === text.length && click.target === click.currentTarget);
  const caret = isBeside ? record.text.length : clicked;
  return { taskId, part, record, opened: text, text, caret };
}

export function openDate(task: Task): TextDraft {
  const text = formatDateDisplay(task.dueDate);
  return { taskId: task.id, part: 'date', record: task, opened: text, text, caret: null };
}
