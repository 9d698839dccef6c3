import {
  type DragEvent,
  type Ref,
  type SyntheticEvent,
  useEffectEvent,
  useLayoutEffect,
  useRef,
} from 'react';
import { useMinute } from '../../../hooks/useToday';
import type { TaskId } from '../../../records/task/task';
import { ScrollArea } from '../../../ui/ScrollArea';
import { dateOnlyFromDate } from '../../../utils/dateUtils';
import type { CalendarItem } from '../calendarItems';
import { getStripStyle } from '../getStripStyle';
import type { CalendarDay } from '../monthGrid';
import { formatMinute, HOUR_PX, toPx } from './hourScale';
import { TimelineDay } from './TimelineDay';

export type DayTimelineProps = {
  days: readonly CalendarDay[];
  /** The days before and after these, which a swipe shows next. */
  adjacentDays?: (page: -1 | 1) => readonly CalendarDay[];
  /** All items of the day, also those without a time. */
  getItems: (date: Date) => readonly CalendarItem[];
  /** `HH:MM`, or an empty text for a whole day. */
  getTime: (dueDate: unknown) => string;
  onDropTask: (event: DragEvent<HTMLElement>, date: Date, minute: number) => void;
  onDragTask: (event: DragEvent<HTMLElement>, item: CalendarItem) => void;
  onOpenTask: (date: Date, taskId: TaskId) => void;
  onToggleTask: (event: SyntheticEvent, item: CalendarItem) => void;
  onScrollbarWidthChange: (px: number) => void;
  /** The element with the days, which slides together with the grid above. */
  trackRef?: Ref<HTMLDivElement>;
  /** How far this element is moved sideways, in px, if nothing moves it through `trackRef`. */
  slideOffset?: number;
};

/** The timetable under the days, with the items that are due at a time of day. */
export function DayTimeline({
  days,
  adjacentDays = () => [],
  getItems,
  onScrollbarWidthChange,
  trackRef,
  slideOffset = 0,
  ...dayProps
}: DayTimelineProps) {
  const area = useRef<HTMLDivElement>(null);
  const now = new Date(useMinute() * 60_000);
  const today = dateOnlyFromDate(now);
  const minute = now.getHours() * 60 + now.getMinutes();
  const isTodayShown = days.some(({ date }) => dateOnlyFromDate(date) === today);
  const mounted = [...adjacentDays(-1), ...days, ...adjacentDays(1)];

  const reportScrollbar = useEffectEvent(({ offsetWidth, clientWidth }: HTMLElement) =>
    onScrollbarWidthChange(offsetWidth - clientWidth),
  );
  useLayoutEffect(() => {
    const element = area.current;
    if (!element) return;
    const start = new Date();
    // Scrolls to the current time and leaves the two hours before it in view.
    element.scrollTop = toPx((start.getHours() - 2) * 60 + start.getMinutes());
    reportScrollbar(element);
    const observer = new ResizeObserver(() => reportScrollbar(element));
    observer.observe(element);
    return () => observer.disconnect();
  }, []);

  return (
    <ScrollArea
      ref={area}
      axis="managed"
      data-calendar-timeline
      className="relative max-h-[65dvh] min-h-40 border-line border-t @3xl:max-h-none"
    >
      <div style={{ height: 24 * HOUR_PX + 32 }} className="relative overflow-clip">
        {HOURS.map((hour) => (
          <div
            key={hour}
            style={{ top: hour * HOUR_PX }}
            className="pointer-events-none absolute inset-x-0 ms-12 border-line border-t"
          >
            <span
              className={`-ms-12 absolute w-10 ${hour ? '-translate-y-1/2' : ''} text-end text-[10px] text-muted tabular-nums`}
            >
              {/* The label of the current time would half cover this one. */}
              {isTodayShown && Math.abs(hour * 60 - minute) < 15 ? '' : formatMinute(hour * 60)}
            </span>
          </div>
        ))}
        {isTodayShown && (
          <div
            data-current-time
            style={{ top: toPx(minute) }}
            className="pointer-events-none absolute inset-x-0 ms-12 border-danger/30 border-t"
          >
            <span className="-ms-12 -translate-y-1/2 absolute rounded-full bg-danger-solid px-1.5 font-medium text-[10px] text-white tabular-nums">
              {formatMinute(minute)}
            </span>
          </div>
        )}
        <div style={{ height: 24 * HOUR_PX }} className="absolute inset-x-0 ms-12 overflow-x-clip">
          <div
            ref={trackRef}
            data-timeline-track
            style={{ ...getStripStyle(mounted), translate: `${slideOffset}px` }}
            className="grid h-full will-change-transform"
          >
            {mounted.map((day) => (
              <TimelineDay
                key={dateOnlyFromDate(day.date)}
                {...dayProps}
                day={day}
                items={getItems(day.date)}
                now={dateOnlyFromDate(day.date) === today ? minute : null}
              />
            ))}
          </div>
        </div>
      </div>
    </ScrollArea>
  );
}

const HOURS = Array.from({ length: 24 }, (_, hour) => hour);
