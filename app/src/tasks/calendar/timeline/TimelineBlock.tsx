/*
 * Draws one item of the timetable as a block whose top comes from its minute and whose left edge
 * and width come from its lane. A click on the block bubbles to the root element and opens the
 * task. The button that fills the block ignores the pointer and exists for the keyboard, whose
 * click takes the same way to `onOpen`.
 */
import type { TFunction } from 'i18next';
import { CircleCheckIcon, CircleIcon } from 'lucide-react';
import type { DragEvent, SyntheticEvent } from 'react';
import { getScheduleDataAttributes } from '../../../records/task/taskDragPayload';
import { useTaskName } from '../../../references/useTaskName';
import { PressableText } from '../../pieces/PressableText';
import { isClosed } from '../calendarItems';
import { formatMinute, toPx } from './hourScale';
import type { PlacedItem } from './placeInLanes';

type TimelineBlockProps = {
  placed: PlacedItem;
  t: TFunction;
  onDrag: (event: DragEvent<HTMLElement>) => void;
  onOpen: () => void;
  /**
   * The check button lies inside the element that opens the task, so the handler must stop the
   * event, as the one in `TimelineDay` does.
   */
  onToggle: (event: SyntheticEvent) => void;
};

/**
 * Lane 1 of 2 columns starts at 50% + 2px and is 50% - 4px wide, which leaves 4px between
 * neighbours. Minute 570 lies 608px from the top, at 64px an hour.
 */
export function TimelineBlock({
  placed: { item, minute, lane, columns },
  t,
  onDrag,
  onOpen,
  onToggle,
}: TimelineBlockProps) {
  const isDone = isClosed(item);
  const text = useTaskName(item);
  const time = formatMinute(minute);
  // The capital letter matters, because JSX would take a lower-case name for an HTML tag.
  const Icon = isDone ? CircleCheckIcon : CircleIcon;

  return (
    // biome-ignore lint/a11y: the button inside opens the task for the keyboard.
    <div
      {...getScheduleDataAttributes(item)}
      draggable
      title={`${time} ${text}`}
      onDragStart={onDrag}
      onClick={onOpen}
      style={{
        top: toPx(minute),
        left: `calc(${(lane / columns) * 100}% + 2px)`,
        width: `calc(${100 / columns}% - 4px)`,
      }}
      // The line of the current time must not show through. So the soft colour, which is translucent
      // in the dark theme, lies over a solid one, and only the content of a finished item is pale.
      className={`@container absolute flex h-8 cursor-pointer select-none items-center gap-1 overflow-hidden rounded-md border-s-3 bg-linear-0 bg-surface from-accent-soft to-accent-soft pe-1 text-accent-ink text-hint ${isDone ? 'border-accent/60 *:opacity-60' : 'border-accent'}`}
    >
      <button
        type="button"
        aria-label={`${time} ${text}`}
        className="-outline-offset-2 pointer-events-none absolute inset-0 rounded-md"
      />
      <button
        type="button"
        aria-label={`${t(isDone ? 'calendar.markUndone' : 'calendar.markDone')}: ${text}`}
        onClick={onToggle}
        onKeyDown={(event) => event.stopPropagation()}
        className="press relative grid h-full w-6 shrink-0 @max-[4.5rem]:hidden place-items-center"
      >
        <Icon className="size-3.5" />
      </button>
      <PressableText className={`ph-no-capture truncate ${isDone ? 'line-through' : ''}`}>
        <span className="me-1 text-[10px] tabular-nums">{time}</span>
        {text}
      </PressableText>
    </div>
  );
}
