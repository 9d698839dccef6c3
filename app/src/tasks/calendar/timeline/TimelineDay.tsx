import { type DragEvent, memo, useState } from 'react';
import { dateOnlyFromDate } from '../../../utils/dateUtils';
import { type CalendarItem, getCalendarItemKey, listDayItems } from '../calendarItems';
import { hasLeft } from '../useDropMark';
import type { DayTimelineProps } from './DayTimeline';
import { formatMinute, getSlotAt, toPx } from './hourScale';
import { placeInLanes } from './placeInLanes';
import { TimelineBlock } from './TimelineBlock';

type TimelineDayProps = Pick<
  DayTimelineProps,
  'getTime' | 'onDropTask' | 'onDragTask' | 'onOpenTask' | 'onToggleTask'
> & {
  date: Date;
  items: readonly CalendarItem[];
  /** False on the pages before and after, which only slide into view. */
  isCurrentPage: boolean;
  /** The current minute, on the day of today. */
  now: number | null;
};

export const TimelineDay = memo(function TimelineDay({
  date,
  isCurrentPage,
  now,
  items,
  getTime,
  onDropTask,
  onDragTask,
  onOpenTask,
  onToggleTask,
}: TimelineDayProps) {
  const [slot, setSlot] = useState<number | null>(null);

  return (
    <div
      data-timeline-date={isCurrentPage ? dateOnlyFromDate(date) : undefined}
      aria-hidden={!isCurrentPage || undefined}
      inert={!isCurrentPage}
      onDragOver={(event) => {
        event.preventDefault();
        event.stopPropagation();
        setSlot(readSlot(event));
      }}
      onDragLeave={(event) => {
        if (hasLeft(event)) setSlot(null);
      }}
      onDrop={(event) => {
        event.stopPropagation();
        setSlot(null);
        onDropTask(event, date, readSlot(event));
      }}
      className="relative border-line border-s"
    >
      {placeInLanes(listDayItems(items), getTime).map((placed) => {
        const { item } = placed;
        return (
          <TimelineBlock
            key={getCalendarItemKey(item)}
            placed={placed}
            onDrag={(event) => onDragTask(event, item)}
            onOpen={() => onOpenTask(date, item.parentId ?? item.id)}
            onToggle={(event) => {
              event.stopPropagation();
              onToggleTask(event, item);
            }}
          />
        );
      })}
      {now !== null && (
        <div
          style={{ top: toPx(now) }}
          className="pointer-events-none absolute inset-x-0 h-0.5 -translate-y-1/2 bg-danger"
        />
      )}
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
  return getSlotAt(clientY - currentTarget.getBoundingClientRect().top);
}
