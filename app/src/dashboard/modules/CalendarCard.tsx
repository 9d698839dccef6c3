/*
 * Shows the calendar with the dashboard's task lists and cycle settings, and can prepare it before
 * its first render. The lists come from the context instead of props, so a change of tasks renders
 * this card without `useModuleRenderer` having to build a new render function.
 */
import { memo, useCallback } from 'react';
import { useStickyState } from '../../hooks/useStickyState';
import { DEFAULT_CYCLE_SETTINGS } from '../../records/cycle/cycleSettings';
import type { ModuleId } from '../../records/layout/layoutItems';
import { lazyWithRetry } from '../../services/lazyWithRetry';
import type { TaskLists } from '../../tasks/taskLists';
import type { useTaskActions } from '../../tasks/useTaskActions';
import { useDashboardTasks } from './DashboardTasks';
import { getCalendarActions } from './getCalendarActions';

const CalendarModule = lazyWithRetry(
  () => import('../../tasks/calendar/CalendarModule'),
  'calendar-module',
);

export async function preloadCalendar({ tasks, archivedTasks }: TaskLists) {
  await CalendarModule.preload();
  // `readAhead` is imported here on demand, so the code for calendar items stays out of the bundle
  // that holds this card. If a step fails, the promise rejects, and `MountInTurn` mounts the card
  // anyway.
  const { readAhead } = await import('../../tasks/calendar/calendarItems');
  await readAhead(tasks, archivedTasks);
}

type CalendarCardProps = {
  isMaximized: boolean;
  toggleModuleMaximize: (id: ModuleId) => void;
  actions: ReturnType<typeof useTaskActions>;
};

export const CalendarCard = memo(function CalendarCard({
  isMaximized,
  toggleModuleMaximize,
  actions,
}: CalendarCardProps) {
  const { tasks, archivedTasks } = useDashboardTasks();
  const [cycleData] = useStickyState(DEFAULT_CYCLE_SETTINGS, 'nefo-cycle');
  // Keeps its identity while `toggleModuleMaximize` does, so this prop alone gives the calendar no
  // reason to render again.
  const toggleMaximize = useCallback(
    () => toggleModuleMaximize('calendar'),
    [toggleModuleMaximize],
  );
  return (
    <CalendarModule
      isMaximized={isMaximized}
      toggleMaximize={toggleMaximize}
      tasks={tasks}
      archivedTasks={archivedTasks}
      cycleData={cycleData}
      {...getCalendarActions(actions)}
    />
  );
});
