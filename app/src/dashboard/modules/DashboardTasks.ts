import { createContext, use } from 'react';
import type { TaskLists } from '../../tasks/taskLists';

/**
 * The task lists for the modules that show them. They do not come as props, or every card would
 * render whenever one task changes.
 */
export const DashboardTasks = createContext<TaskLists | null>(null);

export function useDashboardTasks(): TaskLists {
  const lists = use(DashboardTasks);
  if (!lists) throw new Error('The module is shown outside the dashboard.');
  return lists;
}
