import { memo } from 'react';
import { useStickyState } from '../../hooks/useStickyState';
import { DEFAULT_CYCLE_SETTINGS } from '../../records/cycleSettings';
import { lazyWithRetry } from '../../services/lazyWithRetry';
import type { useTaskActions } from '../../tasks/useTaskActions';
import type { ModuleId } from '../../ui/moduleProps';
import { useDashboardTasks } from './DashboardTasks';

const CalendarModule = lazyWithRetry(
  () => import('../../tasks/calendar/CalendarModule'),
  'calendar-module',
);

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
  return (
    <CalendarModule
      {...{ isMaximized, tasks, archivedTasks, cycleData }}
      toggleMaximize={() => toggleModuleMaximize('calendar')}
      onAddTask={actions.addTask}
      onUpdateTask={actions.updateTask}
      onUpdateTasks={actions.updateTasks}
      onCompleteTask={actions.completeTask}
      onUnarchiveTask={actions.unarchiveTask}
      onCancelTask={actions.cancelTask}
      onUncancelTask={actions.uncancelTask}
      onDeleteArchivedTask={actions.deleteArchivedTask}
    />
  );
});
