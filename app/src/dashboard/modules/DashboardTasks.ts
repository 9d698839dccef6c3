import { createContext, use } from 'react';
import type { TaskLists } from '../../tasks/taskLists';

/** The task lists for modules that need them. As props, each changed task would render all modules. */
export const DashboardTasks = createContext<TaskLists | null>(null);

export function useDashboardTasks(): TaskLists {
  const lists = use(DashboardTasks);
  if (!lists) throw new Error('The module is shown outside the dashboard.');
  return lists;
}
