import { type ReactNode, useDeferredValue } from 'react';
import type { BoardItem } from '../../records/card/boardItem';
import { joinReferenceTasks } from '../../records/reference/referenceTasks';
import { BoardItemsContext } from '../../references/BoardItemsContext';
import {
  ReferenceTasksContext,
  TaskToggleContext,
  type ToggleTask,
} from '../../references/taskContexts';
import type { TaskLists } from '../taskLists';

type TaskListReferencesProps = {
  lists: Pick<TaskLists, 'tasks' | 'archivedTasks' | 'cancelledTasks'>;
  items: readonly BoardItem[];
  /** Null where links tick no tasks. */
  toggleTask: ToggleTask | null;
  children: ReactNode;
};

/** Lets the texts inside show and tick what they point at. */
export function TaskListReferences({
  lists,
  items,
  toggleTask,
  children,
}: TaskListReferencesProps) {
  // To join thousands of tasks takes longer than a press may wait for its answer.
  const tasks = useDeferredValue(lists.tasks);
  const archivedTasks = useDeferredValue(lists.archivedTasks);
  const cancelledTasks = useDeferredValue(lists.cancelledTasks);
  return (
    <TaskToggleContext value={toggleTask}>
      <ReferenceTasksContext value={joinReferenceTasks(tasks, archivedTasks, cancelledTasks)}>
        <BoardItemsContext value={items}>{children}</BoardItemsContext>
      </ReferenceTasksContext>
    </TaskToggleContext>
  );
}
