import { type DragEvent, memo, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { TaskId } from '../../../records/task/task';
import { readTaskDragPayload } from '../../../records/task/taskDragPayload';
import { ScrollArea } from '../../../ui/ScrollArea';
import { dateOnlyFromDate, parseStoredDate } from '../../../utils/dateUtils';
import { type CalendarItem, getTimeOfDay, listDayItems } from '../calendarItems';
import type { CalendarChanges } from '../changes/useCalendarChanges';
import type { CalendarDay } from '../monthGrid';
import type { CalendarView } from '../view/calendarPlace';
import { DayItem } from './DayItem';
import type { DayTint } from './phaseTint';
import { hasLeft } from './useDropMark';

/** What a day asks of the calendar around it. The functions stay the same over all renders. */
export type DayActions = {
  selectDay: (date: Date) => void;
  /** Also shows the list beside the calendar. */
  openDay: (date: Date) => void;
  /** Also opens the task there. */
  openTask: (date: Date, taskId: TaskId) => void;
  quickAdd: (date: Date) => void;
};

/** What the dot of a small cell says. */
export type DayMark = 'openTask' | 'openSubtask' | 'liked' | 'done';

type DayCellProps = Partial<DayTint> & {
  cell: CalendarDay;
  /** False on the pages before and after, which only slide into view. */
  isCurrentPage?: boolean;
  isSelected: boolean;
  isToday: boolean;
  isDetailed: boolean;
  view: CalendarView;
  /** All entries of the day, in any order; the same list as long as nothing of it changed. */
  items?: readonly CalendarItem[];
  itemLimit: number;
  wraps: boolean;
  mark?: DayMark | null;
  changes: CalendarChanges;
  actions: DayActions;
};

export const DayCell = memo(function DayCell({
  cell: { date, day, isInMonth },
  isCurrentPage = true,
  isSelected,
  isToday,
  isDetailed,
  view,
  items = NO_ITEMS,
  itemLimit,
  wraps,
  mark = null,
  hue = null,
  startsBand = true,
  endsBand = true,
  changes,
  actions,
}: DayCellProps) {
  const { t } = useTranslation();
  const [isHovered, setIsHovered] = useState(false);
  const listed = useMemo(() => listDayItems(items), [items]);
  const shown =
    view === 'days'
      ? listed.filter(({ dueDate }) => !getTimeOfDay(dueDate))
      : listed.slice(0, itemLimit);
  const rest = view === 'days' ? 0 : listed.length - shown.length;

  return (
    // biome-ignore lint/a11y: the button inside selects the day for the keyboard.
    <div
      data-calendar-date={isCurrentPage ? dateOnlyFromDate(date) : undefined}
      onClick={() => actions.selectDay(date)}
      onDoubleClick={() => actions.quickAdd(date)}
      onDragOver={(event) => {
        event.preventDefault();
        setIsHovered(true);
      }}
      onDragLeave={(event) => {
        if (hasLeft(event)) setIsHovered(false);
      }}
      onDrop={(event) => {
        setIsHovered(false);
        changes.dropTaskOnDate(event, date, view === 'days' ? null : undefined);
      }}
      className={`@container/day relative flex min-w-0 flex-col ${isHovered ? 'ring-2 ring-accent' : ''} ${isInMonth ? '' : 'text-muted'}`}
    >
      <button
        type="button"
        aria-label={date.toLocaleDateString(t('common.locale'), { dateStyle: 'full' })}
        aria-pressed={isSelected}
        aria-current={isToday ? 'date' : undefined}
        className="absolute inset-0"
      />
      {day}
      {isDetailed && (
        <ScrollArea as="ul" axis="managed" className="relative">
          {shown.map((item) => (
            <DayItem
              key={`${item.parentId}-${item.id}`}
              item={item}
              wraps={wraps}
              changes={changes}
              onOpen={({ parentId, id }) => actions.openTask(date, parentId ?? id)}
              onDrop={drop}
            />
          ))}
        </ScrollArea>
      )}
      {rest > 0 && `+${rest} ${t('common.more')}`}
      {mark}
      {hue}
      {startsBand}
      {endsBand}
    </div>
  );

  function drop(event: DragEvent<HTMLElement>, target: CalendarItem) {
    const dragged = readTaskDragPayload(event.dataTransfer.getData('application/json'));
    const from = dateOnlyFromDate(parseStoredDate(dragged?.originDate));
    const isTimed = view === 'days' && getTimeOfDay(dragged?.originDate) !== '';
    if (dragged && from === dateOnlyFromDate(date) && !isTimed) {
      changes.reorderCalendarItems(event, listed, target, dragged);
    }
  }
});

const NO_ITEMS: readonly CalendarItem[] = [];
