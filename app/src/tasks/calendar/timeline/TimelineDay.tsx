/*
 * Draws one day of the timetable and takes the tasks that are dropped on it. The items pass
 * through `listDayItems` and `placeInLanes` and become blocks, whose events go back to the parent
 * together with the date or the item. While a drag is over the day, `slot` holds the quarter of an
 * hour under the pointer and shows a line with its time.
 */
import { type DragEvent, memo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { dateOnlyFromDate } from '../../../utils/dateUtils';
import { type CalendarItem, getCalendarItemKey, listDayItems } from '../calendarItems';
import type { CalendarDay } from '../monthGrid';
import { hasLeft } from '../useDropMark';
import type { DayTimelineProps } from './DayTimeline';
import { formatMinute, getSlotAt, toPx } from './hourScale';
import { placeInLanes } from './placeInLanes';
import { TimelineBlock } from './TimelineBlock';

type TimelineDayProps = Pick<
  DayTimelineProps,
  'getTime' | 'onDropTask' | 'onDragTask' | 'onOpenTask' | 'onToggleTask'
> & {
  day: CalendarDay;
  items: readonly CalendarItem[];
  /** The current minute if this day is today, else null. */
  now: number | null;
};

/**
 * `now` is null on days other than today, so a new minute does not change this prop there.
 */
export const TimelineDay = memo(function TimelineDay({
  day: { date, isBeside },
  now,
  items,
  getTime,
  onDropTask,
  onDragTask,
  onOpenTask,
  onToggleTask,
}: TimelineDayProps) {
  const { t } = useTranslation();
  const [slot, setSlot] = useState<number | null>(null);

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only takes what is dropped on it.
    <div
      data-timeline-date={isBeside ? undefined : dateOnlyFromDate(date)}
      inert={isBeside}
      onDragOver={(event) => {
        // Without this, the browser would not allow a drop on the day.
        event.preventDefault();
        event.stopPropagation();
        setSlot(readSlot(event));
      }}
      onDragLeave={(event) => {
        // Blocks inside the day also send this event, and moving onto one must not hide the line.
        if (hasLeft(event)) setSlot(null);
      }}
      onDrop={(event) => {
        setSlot(null);
        // The minute is read from the drop itself, so it does not depend on the last rendered
        // `slot`.
        onDropTask(event, date, readSlot(event));
      }}
      className="relative border-line border-s"
    >
      {/* This line stands below the blocks, or it would strike out their texts. */}
      {now !== null && (
        <div
          style={{ top: toPx(now) }}
          className="pointer-events-none absolute inset-x-0 h-0.5 -translate-y-1/2 bg-danger"
        />
      )}
      {placeInLanes(listDayItems(items), getTime).map((placed) => {
        // A step has its own key here, but opens the task in its `parentId`.
        const { item } = placed;
        return (
          <TimelineBlock
            key={getCalendarItemKey(item)}
            placed={placed}
            t={t}
            onDrag={(event) => onDragTask(event, item)}
            onOpen={() => onOpenTask(date, item.parentId ?? item.id)}
            onToggle={(event) => {
              // Otherwise the click would go on to the block and open the task as well.
              event.stopPropagation();
              onToggleTask(event, item);
            }}
          />
        );
      })}
      {slot !== null && (
        <div
          style={{ top: toPx(slot) }}
          className="pointer-events-none absolute inset-x-0 h-0.5 bg-accent"
        >
          <span className="absolute end-0.5 -translate-y-1/2 rounded-full bg-accent px-1.5 text-[10px] text-white tabular-nums">
            {formatMinute(slot)}
          </span>
        </div>
      )}
    </div>
  );
});

function readSlot({ currentTarget, clientY }: DragEvent): number {
  // The top of the day moves as the timetable scrolls, so no scroll offset is added. At 100px
  // below it, 6.25 quarters round to 6, which is minute 90.
  return getSlotAt(clientY - currentTarget.getBoundingClientRect().top);
}
