import { useStickyState } from '../hooks/useStickyState';
import { readTasks } from '../records/task/readTask';
import type { Task, TaskId, TaskPartition } from '../records/task/task';
import { findTaskOrFirst, getOpenTasksInPartition } from '../records/task/taskPartition';
import { parseOr, readText } from '../storage/storedText';

type SoloModeOptions = {
  /**
   * Chooses the task that solo mode begins with. Without it, this is an open task of the page that
   * the task list shows.
   */
  getInitialTaskId?: () => TaskId | null | undefined;
  /** Keeps the focused task as it is when solo mode begins. */
  preserveSelection?: boolean;
};

/** Solo mode shows one task at a time. All windows show the same one. */
export function useSoloMode({ getInitialTaskId, preserveSelection }: SoloModeOptions = {}) {
  const [isSoloMode, setSoloMode] = useStickyState(false, 'nefo-brain-solo-mode');
  const [focusedTaskId, setFocusedTaskId] = useStickyState<TaskId | null>(
    null,
    'nefo-brain-focused-task-id',
  );

  function toggleSoloMode() {
    if (!isSoloMode && !preserveSelection) {
      const id = getInitialTaskId ? getInitialTaskId() : readOpenTask(focusedTaskId)?.id;
      setFocusedTaskId(id ?? null);
    }
    setSoloMode(!isSoloMode);
  }

  return { isSoloMode, focusedTaskId, setFocusedTaskId, toggleSoloMode };
}

/** The preferred task while it is open, else the first one of the page that the task list shows. */
export function readOpenTask(preferredId: TaskId | null): Task | null {
  const tasks = readTasks(parseOr(readText('nefo-tasks'), []));
  const page = parseOr<TaskPartition>(readText('nefo-brain-dump-page'), 'all');
  return findTaskOrFirst(getOpenTasksInPartition(tasks, page), preferredId);
}
