import type { CalendarActions } from '../../tasks/calendar/calendarProps';
import type { useTaskActions } from '../../tasks/useTaskActions';

/** Lets the calendar do with the user's tasks all that it can. */
export function getCalendarActions(
  actions: ReturnType<typeof useTaskActions>,
): Required<CalendarActions> {
  return {
    onAddTask: actions.addTask,
    onUpdateTask: actions.updateTask,
    onUpdateTasks: actions.updateTasks,
    onCompleteTask: actions.completeTask,
    onUnarchiveTask: actions.unarchiveTask,
    onCancelTask: actions.cancelTask,
    onUncancelTask: actions.uncancelTask,
    onDeleteArchivedTask: actions.deleteArchivedTask,
  };
}
