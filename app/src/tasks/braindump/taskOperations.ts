import type { RefObject } from 'react';
import type { Task, TaskId, TaskPartition } from '../../records/task/task';
import type { CancelReceipt } from '../cancelTaskWithReceipt';

/**
 * Every change that the task list makes to stored tasks. The functions stay the same while the
 * lists change, and play their own sounds. What they answer leads the view: which task to show next
 * or whether a typed text may go.
 */
export type TaskOperations = {
  /** False keeps the draft. */
  addTasksFromText: (text: string, page: TaskPartition) => boolean;
  clearCompleted: () => void;
  toggleTask: (id: TaskId, path?: readonly TaskId[]) => boolean;
  toggleArchivedSubtask: (taskId: TaskId, subtaskId: TaskId) => void;

  /**
   * Each edit answers false when its text is not stored and the editor is to stay open. A blank text
   * does that to an active task, leaves an archived one as it is, and removes a sub-task. The record as
   * it was when its editor opened tells what was edited.
   */
  saveTaskEdit: (id: TaskId, edited: string, opened?: Task) => boolean;
  saveSubtaskEdit: (taskId: TaskId, subtaskId: TaskId, edited: string, opened?: Task) => boolean;
  saveArchivedTaskEdit: (id: TaskId, edited: string, isBlur: boolean, opened?: Task) => boolean;
  saveArchivedSubtaskEdit: (
    taskId: TaskId,
    subtaskId: TaskId,
    edited: string,
    isBlur: boolean,
    opened?: Task,
  ) => boolean;
  saveDueDateEdit: (id: TaskId, edited: string) => boolean;
  /** To an active or an archived task. False keeps the draft. */
  addSubtask: (taskId: TaskId, text: string) => boolean;

  /** Answers the id of the cancelled task, or null when it was not cancelled. */
  cancelTaskWithUndo: (id: TaskId, from?: 'active' | 'archive') => TaskId | null;
  /** What can be undone, newest first. */
  cancelReceipts: RefObject<readonly UndoableCancel[]>;
  undoLastCancel: () => void;
  restoreCancelledAsNew: (task: Task, page: TaskPartition) => ReturnedTask | null;
  reuseArchivedTask: (task: Task, page: TaskPartition) => ReturnedTask | null;
  toggleFavorite: (id: TaskId) => void;
  deletePermanently: (id: TaskId) => void;

  /** The copy that succeeded within the last two seconds: a task's id or `day:<YYYY-MM-DD>`. */
  copiedKey: string | null;
  /** A text is copied as it is. */
  copyTasks: (tasks: readonly Task[] | Task | string, copyKey: string) => void;
};

/** Where the drags of the task list lead. */
export type TaskMoves = {
  moveTaskToPage: (id: TaskId, page: TaskPartition) => void;
  /** The places as they are shown at this moment. */
  reorderVisibleTasks: (page: TaskPartition, fromIndex: number, toIndex: number) => void;
  reorderSubtasks: (taskId: TaskId, fromIndex: number, toIndex: number) => void;
  /** The records as the user saw them: a change of anything else is refused. */
  demoteTask: (task: Task, parent: Task, subIndex: number | null) => void;
  promoteSubtask: (parent: Task, subtask: Task, targetId: TaskId | null) => void;
};

export type UndoableCancel = CancelReceipt & { undoSequence: number };

/** Where a task came back to. */
export type ReturnedTask = { id: TaskId; list: 'active' | 'archive'; page: TaskPartition };
