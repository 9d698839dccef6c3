import type { Task } from '../records/task/task';
import type { SetTaskList } from './changeTaskList';

/** The three stored lists and what writes them, as whatever shows a module hands them over. */
export type TaskLists = {
  tasks: readonly Task[];
  setTasks: SetTaskList;
  archivedTasks: readonly Task[];
  setArchivedTasks: SetTaskList;
  cancelledTasks: readonly Task[];
  setCancelledTasks: SetTaskList;
};
