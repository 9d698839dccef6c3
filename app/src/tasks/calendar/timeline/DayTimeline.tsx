import type { DragEvent, Ref, SyntheticEvent } from 'react';
import type { TaskId } from '../../../records/task/task';
import type { CalendarItem } from '../calendarItems';
import type { CalendarDay } from '../monthGrid';

type DayTimelineProps = {
  days: readonly CalendarDay[];
  /** The day's items in their order, those without a time too. */
  getItems: (date: Date) => readonly CalendarItem[];
  /** `HH:MM`, or an empty text for a whole day. */
  getTime: (dueDate: unknown) => string;
  onDropTask: (event: DragEvent<HTMLElement>, date: Date, minute: number) => void;
  onDragTask: (event: DragEvent<HTMLElement>, item: CalendarItem) => void;
  onOpenTask: (date: Date, taskId: TaskId) => void;
  onToggleTask: (event: SyntheticEvent, item: CalendarItem) => void;
  onScrollbarWidthChange: (px: number) => void;
  /** The strip of days, which slides with the grid above it. */
  trackRef: Ref<HTMLDivElement>;
  slideOffset?: number;
  adjacentDays: (page: -1 | 1) => readonly CalendarDay[];
};

/** The hours under the days, with what is due at a time of day. */
export function DayTimeline({ trackRef }: DayTimelineProps) {
  return <div ref={trackRef} data-timeline-track />;
}
