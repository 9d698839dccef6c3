import { memo, useState } from 'react';
import type { TaskId } from '../../../records/task/task';
import { dateOnlyFromDate, getDateFormat } from '../../../utils/dateUtils';
import type { DayMark } from '../calendarItems';
import type { CalendarDay } from '../monthGrid';
import { hasLeft } from '../useDropMark';
import { DayItems, type DayItemsProps } from './DayItems';
import type { DayTint } from './phaseTint';

/**
 * What a day calls when the user acts on it. The functions stay the same over all renders, so that
 * days need not render again.
 */
export type DayActions = {
  selectDay: (date: Date) => void;
  /** Selects the day and shows the list beside the calendar. */
  openDay: (date: Date) => void;
  /** Does the same and opens the task in that list. */
  openTask: (date: Date, taskId: TaskId) => void;
  quickAdd: (date: Date) => void;
};

type DayCellProps = Partial<DayTint> &
  DayItemsProps & {
    cell: CalendarDay;
    isSelected: boolean;
    isToday: boolean;
    /** Whether the cell lists its items. A small cell has only a dot. */
    isDetailed: boolean;
    /** The kind of dot in a small cell. */
    mark: DayMark | '';
  };

export const DayCell = memo(function DayCell({
  cell: { date, day, isInMonth, isBeside },
  isSelected,
  isToday,
  isDetailed,
  mark,
  hue = null,
  startsBand = true,
  endsBand = true,
  ...list
}: DayCellProps) {
  const [isHovered, setIsHovered] = useState(false);
  const { changes, actions, view, t } = list;

  return (
    // biome-ignore lint/a11y: the button inside does the same for the keyboard.
    <div
      data-calendar-date={isBeside ? undefined : dateOnlyFromDate(date)}
      inert={isBeside}
      // A press of a key has the detail 0. It shows the list at once, because there is no double
      // click with the keyboard.
      onClick={({ detail }) => (detail ? actions.selectDay(date) : actions.openDay(date))}
      onDoubleClick={() => actions.quickAdd(date)}
      onDragOver={(event) => {
        event.preventDefault();
        setIsHovered(true);
      }}
      onDragLeave={(event) => {
        if (hasLeft(event)) setIsHovered(false);
      }}
      // In the capture phase, because an item may stop the event.
      onDropCapture={() => setIsHovered(false)}
      onDrop={(event) => changes.dropTaskOnDate(event, date, view === 'days' ? null : undefined)}
      className={`relative flex min-w-0 cursor-pointer select-none flex-col ${isDetailed ? 'min-h-24' : 'min-h-12 items-center justify-center gap-1'} ${isBeside ? 'contain-size' : ''}`}
    >
      <button
        type="button"
        aria-label={getDateFormat(t('common.locale'), { dateStyle: 'full' }).format(date)}
        aria-pressed={isSelected}
        aria-current={isToday ? 'date' : undefined}
        className={`absolute inset-0.5 rounded-xl ${isSelected ? 'bg-accent-soft' : isInMonth ? 'bg-sunken' : ''} ${isHovered ? 'ring-2 ring-accent' : ''}`}
      />
      {hue && (
        <span
          className={`pointer-events-none absolute inset-x-0 top-0.5 ${isDetailed ? 'h-8.5 @4xl:h-9.5' : 'bottom-0.5'} ${startsBand ? 'ms-0.5 rounded-s-xl' : ''} ${endsBand ? 'me-0.5 rounded-e-xl' : ''} ${isInMonth ? 'opacity-60' : 'opacity-20'} ${TINTS[hue]}`}
        />
      )}
      <span
        className={`pointer-events-none relative flex shrink-0 items-center text-hint tabular-nums ${isDetailed ? 'h-9 px-1.5 @4xl:h-10' : ''}`}
      >
        <span
          className={`grid size-6 place-items-center rounded-full ${isToday ? 'ring-2 ring-accent' : ''} ${isSelected ? `font-semibold ${SELECTED[hue ?? 'none']}` : isInMonth ? '' : 'text-muted'}`}
        >
          {day}
        </span>
      </span>
      {isDetailed ? (
        <DayItems date={date} {...list} />
      ) : (
        <span
          className={`pointer-events-none relative size-1.5 rounded-full ${mark && MARKS[mark]}`}
        />
      )}
    </div>
  );
});

const MARKS = {
  openTask: 'bg-accent',
  openSubtask: 'border border-accent',
  liked: 'bg-danger',
  done: 'bg-success',
};

const TINTS = {
  rose: 'bg-rose-100 dark:bg-rose-500/25',
  emerald: 'bg-emerald-100 dark:bg-emerald-500/25',
  amber: 'bg-amber-100 dark:bg-amber-500/25',
  indigo: 'bg-indigo-100 dark:bg-indigo-500/25',
};

const SELECTED = {
  rose: 'bg-rose-600 text-white',
  emerald: 'bg-emerald-700 text-white',
  amber: 'bg-amber-400 text-amber-950',
  indigo: 'bg-indigo-600 text-white',
  none: 'bg-slate-700 text-white dark:bg-slate-200 dark:text-slate-900',
};
