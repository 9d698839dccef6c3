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
  /** All entries of the day, in any order; the same list as long as nothing of it changed. */
  items: readonly CalendarItem[];
  itemLimit: number;
  wraps: boolean;
  changes: CalendarChanges;
  actions: DayActions;
  t: TFunction;
};

/** What is due on a day. Over the hour grid only what has no time, and there all of it. */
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
            {...{ item, wraps, changes, t }}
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
          className="relative mx-1.5 overflow-hidden whitespace-nowrap rounded-md px-1 text-start text-hint text-muted hover:text-accent-ink"
        >
          +{rest} {t('common.more')}
        </button>
      )}
    </>
  );

  /** Orders the day's own items. Any other drop is one on the day. */
  function drop(event: DragEvent<HTMLElement>, target: CalendarItem) {
    const dragged = readTaskDragPayload(event.dataTransfer.getData('application/json'));
    const isOwn = getDayKey(dragged?.originDate) === dateOnlyFromDate(date);
    if (isOwn && !(hasHours && getTimeOfDay(dragged?.originDate))) {
      changes.reorderCalendarItems(event, listed, target, dragged);
    }
  }
}
