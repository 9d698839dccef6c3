import type { ReactNode } from 'react';
import { useAsyncStickyState } from '../../hooks/useAsyncStickyState';
import type { BoardItem } from '../../records/card/boardItem';
import { BOARD_KEY } from '../../utils/boardSync';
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
  const [cards] = useAsyncStickyState<readonly BoardItem[]>(NO_CARDS, BOARD_KEY);
  return (
    <TaskListReferences
      lists={{ tasks, archivedTasks, cancelledTasks }}
      items={cards}
      toggleTask={null}
    >
      {children}
    </TaskListReferences>
  );
}

const NO_CARDS: never[] = [];
