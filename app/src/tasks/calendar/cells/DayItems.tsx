import type { TFunction } from 'i18next';
import { type DragEvent, useMemo } from 'react';
import { readTaskDragPayload } from '../../../records/task/taskDragPayload';
import { ScrollArea } from '../../../ui/ScrollArea';
import { dateOnlyFromDate } from '../../../utils/dateUtils';
import {
  type CalendarItem,
  getCalendarItemKey,
  getDayKey,
  getTimeOfDay,
  listDayItems,
} from '../calendarItems';
import type { CalendarChanges } from '../changes/useCalendarChanges';
import type { CalendarView } from '../view/calendarPlace';
import type { DayActions } from './DayCell';
import { DayItem } from './DayItem';

export type DayItemsProps = {
  view: CalendarView;
  /** All items of the day, in any order. The list stays the same object until one of them changes. */
  items: readonly CalendarItem[];
  itemLimit: number;
  wraps: boolean;
  changes: CalendarChanges;
  actions: DayActions;
  t: TFunction;
};

/**
 * The items of a day. Above the timetable, these are all items without a time of day; elsewhere, as
 * many as fit.
 */
export function DayItems({
  date,
  view,
  items,
  itemLimit,
  wraps,
  changes,
  actions,
  t,
}: DayItemsProps & { date: Date }) {
  const hasHours = view === 'days';
  const listed = useMemo(() => {
    const all = listDayItems(items);
    return hasHours ? all.filter(({ dueDate }) => !getTimeOfDay(dueDate)) : all;
  }, [items, hasHours]);
  const shown = listed.slice(0, itemLimit);
  const rest = listed.length - shown.length;
  if (!listed.length) return null;

  return (
    <>
      <ScrollArea
        as="ul"
        axis="managed"
        className="@container/day relative mx-1.5 flex min-h-0 flex-col gap-1 pb-1"
      >
        {shown.map((item) => (
          <DayItem
            key={getCalendarItemKey(item)}
            item={item}
            wraps={wraps}
            changes={changes}
            t={t}
            onOpen={() => actions.openTask(date, item.parentId ?? item.id)}
            onDrop={(event) => drop(event, item)}
          />
        ))}
      </ScrollArea>
      {rest > 0 && (
        <button
          type="button"
          onClick={(event) => {
            event.stopPropagation();
            actions.openDay(date);
          }}
          className="relative mx-1.5 rounded-md px-1 text-start text-hint text-muted hover:text-accent-ink"
        >
          +{rest} {t('common.more')}
        </button>
      )}
    </>
  );

  /** Arranges the items of the day. An item from elsewhere is dropped on the day instead. */
  function drop(event: DragEvent<HTMLElement>, target: CalendarItem) {
    const dragged = readTaskDragPayload(event.dataTransfer.getData('application/json'));
    const isOwn = getDayKey(dragged?.originDate) === dateOnlyFromDate(date);
    if (isOwn && !(hasHours && getTimeOfDay(dragged?.originDate))) {
      changes.reorderCalendarItems(event, listed, target, dragged);
    }
  }
}
