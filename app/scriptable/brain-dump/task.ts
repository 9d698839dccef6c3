/**
 * Gives the shape of a task and its sub-tasks, with two readers that tolerate loosely typed data:
 * the text 'true' also counts as done, and a missing or malformed list of sub-tasks reads as
 * empty.
 */
export type Subtask = {
  id?: number | string;
  text: string;
  done?: boolean | string;
  dueDate?: string | null;
  /** Being saved: the list does not have it yet. */
  _pendingCreation?: true;
};

export type Task = Subtask & {
  id: number | string;
  subtasks?: Subtask[];
  createdAt?: unknown;
  updatedAt?: unknown;
  deleted?: boolean;
};

export type TaskPage = {
  tasks: Task[];
  total?: number;
  nextOffset?: number | null;
  fetchedAt?: string;
};

export const isDone = ({ done }: Subtask) => done === true || done === 'true';

export const getSubtasks = ({ subtasks }: Task): Subtask[] =>
  Array.isArray(subtasks) ? subtasks : [];
