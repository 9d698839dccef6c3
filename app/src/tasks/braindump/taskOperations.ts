import type { RefObject } from 'react';
import type { Task, TaskId, TaskPartition } from '../../records/task/task';
import type { CancelReceipt } from '../cancelTaskWithReceipt';

/**
 * Every change that the task list makes to stored tasks. The functions stay the same while the
 * lists change, and play their own sounds. Their answers tell the view which task to show next, or
 * whether a typed text was stored and can leave its field.
 */
export type TaskOperations = {
  /** Answers false if nothing was added and the text is to stay in its field, or else how to take it back. */
  addTasksFromText: (text: string, page: TaskPartition) => TakeBack | false;
  clearCompleted: () => void;
  toggleTask: (id: TaskId, path?: readonly TaskId[]) => boolean;
  toggleArchivedSubtask: (taskId: TaskId, subtaskId: TaskId) => void;

  /**
   * Each edit answers false if its text was not stored and its editor is to stay open. A blank text
   * is refused like that for an active task, changes nothing in an archived one, and removes a
   * step. `opened` is the record as it was when its editor opened; it shows what the user changed.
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
  saveDueDateEdit: (id: TaskId, edited: string, opened?: Task) => boolean;
  /** Returns a task to the list that another window has deleted while the user was writing in it here. */
  takeBack: (task: Task) => boolean;
  /** Adds a step to a task, wherever that is now. Answers false if the text is to stay in its field. */
  addSubtask: (task: Task, text: string) => boolean;

  /** Answers the id of the cancelled task, or null when it was not cancelled. */
  cancelTaskWithUndo: (id: TaskId, from?: 'active' | 'archive') => TaskId | null;
  /** The cancelled tasks and removed steps that the undo key can bring back, newest first. */
  undoableDeletions: RefObject<readonly UndoableDeletion[]>;
  undoLastDeletion: () => void;
  restoreCancelledAsNew: (task: Task, page: TaskPartition) => ReturnedTask | null;
  reuseArchivedTask: (task: Task, page: TaskPartition) => ReturnedTask | null;
  toggleFavorite: (id: TaskId) => void;
  deletePermanently: (id: TaskId) => void;

  /** What was copied within the last two seconds: the id of a task or `day:<YYYY-MM-DD>`. */
  copiedKey: string | null;
  /** Copies tasks as a list, and a text as it is. `copyKey` is what `copiedKey` becomes. */
  copyTasks: (tasks: readonly Task[] | Task | string, copyKey: string) => void;
};

/** What happens when the user drops something in the task list. */
export type TaskMoves = {
  moveTaskToPage: (id: TaskId, page: TaskPartition) => void;
  /** The indexes count the tasks that the page shows, not the stored ones. */
  reorderVisibleTasks: (page: TaskPartition, fromIndex: number, toIndex: number) => void;
  reorderSubtasks: (taskId: TaskId, fromIndex: number, toIndex: number) => void;
  /** Gets the records as the user saw them. If the stored ones differ, nothing is changed. */
  demoteTask: (task: Task, parent: Task, subIndex: number | null) => void;
  promoteSubtask: (parent: Task, subtask: Task, targetId: TaskId | null) => void;
};

/** Removes what was just added. Answers false if it has changed since, and stays. */
export type TakeBack = () => boolean;

export type UndoableDeletion = (CancelReceipt | RemovedStep) & { undoSequence?: number };

/** A step as it was, and the path to its task. */
type RemovedStep = { step: Task; parents: readonly TaskId[] };

/** Where a task stands that was brought back from the archive. */
export type ReturnedTask = { id: TaskId; list: 'active' | 'archive'; page: TaskPartition };
