/*
 * Translates the names of the task actions into the props of the calendar. `Required` turns a
 * forgotten action into a type error, although the calendar's own type may leave it out.
 */
import type { CalendarActions } from '../../tasks/calendar/calendarProps';
import type { useTaskActions } from '../../tasks/useTaskActions';

/** The functions with which the calendar changes tasks. */
export function getCalendarActions(
  actions: ReturnType<typeof useTaskActions>,
): Required<CalendarActions> {
  // The object is new on each call, but the functions are handed on as they are, so spreading them
  // as props keeps their identities.
  return {
    onAddTask: actions.addTask,
    onAddTasks: actions.addTasks,
    onReturnTask: actions.returnTask,
    onUpdateTask: actions.updateTask,
    onUpdateTasks: actions.updateTasks,
    onCompleteTask: actions.completeTask,
    onUnarchiveTask: actions.unarchiveTask,
    onCancelTask: actions.cancelTask,
    onUncancelTask: actions.uncancelTask,
    onDeleteArchivedTask: actions.deleteArchivedTask,
  };
}
