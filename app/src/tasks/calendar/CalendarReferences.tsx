import type { ReactNode } from 'react';
import { TaskListReferences } from '../braindump/TaskListReferences';
import type { TaskLists } from '../taskLists';
import { useTaskList } from '../useTaskList';

type CalendarReferencesProps = Pick<TaskLists, 'tasks' | 'archivedTasks'> & { children: ReactNode };

/**
 * Lets the texts inside know every stored card and task, wherever the calendar is shown: a link to
 * an unknown one would offer to turn itself into text.
 */
export function CalendarReferences({ tasks, archivedTasks, children }: CalendarReferencesProps) {
  const [cancelledTasks] = useTaskList('nefo-cancelled-tasks');
  return (
    <TaskListReferences lists={{ tasks, archivedTasks, cancelledTasks }} toggleTask={null}>
      {children}
    </TaskListReferences>
  );
}
