/*
 * Connects the calendar to the stored tasks and cycle settings, without the dashboard around it.
 * Changes go through the same lists that are displayed.
 */
import { useStickyState } from '../../hooks/useStickyState';
import { DEFAULT_CYCLE_SETTINGS } from '../../records/cycle/cycleSettings';
import type { PlaySound } from '../../services/useSound';
import CalendarModule from '../../tasks/calendar/CalendarModule';
import type { CalendarProps } from '../../tasks/calendar/calendarProps';
import { useTaskActions } from '../../tasks/useTaskActions';
import { useTaskLists } from '../../tasks/useTaskLists';
import { getCalendarActions } from '../modules/getCalendarActions';

/**
 * `playSound` goes to the task actions and not to the calendar, so it is separated from the props
 * that are spread.
 */
type CalendarWidgetProps = Pick<
  CalendarProps,
  'titleControl' | 'initialView' | 'initialDayCount'
> & { playSound: PlaySound };

/** The calendar for a page or window with a single module. */
export default function CalendarWidget({ playSound, ...props }: CalendarWidgetProps) {
  const lists = useTaskLists();
  const actions = useTaskActions({ ...lists, playSound });
  // Only the value is taken, as this widget doesn't change the cycle settings.
  const [cycleData] = useStickyState(DEFAULT_CYCLE_SETTINGS, 'nefo-cycle');
  return (
    <CalendarModule
      tasks={lists.tasks}
      archivedTasks={lists.archivedTasks}
      cycleData={cycleData}
      {...getCalendarActions(actions)}
      {...props}
      isMaximized
      isWidgetMode
    />
  );
}
