import type { Task } from '../records/task/task';
import type { SetTaskList } from './changeTaskList';

/** The three stored lists and their setters, as pages hand them to modules. */
export type TaskLists = {
  tasks: readonly Task[];
  setTasks: SetTaskList;
  archivedTasks: readonly Task[];
  setArchivedTasks: SetTaskList;
  cancelledTasks: readonly Task[];
  setCancelledTasks: SetTaskList;
};
