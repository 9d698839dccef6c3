/*
 * Draws one item of a day as a row that can be dragged, dropped on, ticked and opened. The row
 * lies inside a day cell with click handlers of its own, so it stops clicks and double clicks from
 * going on there. Pointer clicks land on the row itself, while a key press on the button that
 * covers it bubbles up to the same click handler.
 */
import type { TFunction } from 'i18next';
import type { DragEvent } from 'react';
import { getTagColorClasses } from '../../../records/task/stickyStyle';
import { getScheduleDataAttributes } from '../../../records/task/taskDragPayload';
import { useTaskName } from '../../../references/useTaskName';
import { PressableText } from '../../pieces/PressableText';
import { type CalendarItem, getTimeOfDay, isClosed } from '../calendarItems';
import type { CalendarChanges } from '../changes/useCalendarChanges';
import { ItemCheckbox } from '../ItemCheckbox';
import { useDropMark } from '../useDropMark';

type DayItemProps = {
  item: CalendarItem;
  /**
   * Whether a long name breaks into several lines; otherwise it is cut off.
   */
  wraps: boolean;
  changes: CalendarChanges;
  t: TFunction;
  /**
   * The list around decides what opens: for a sub-task it passes the id of the parent task.
   */
  onOpen: () => void;
  /** Handles a drop that arranges the items of the day. Other drops go on to the day. */
  onDrop: (event: DragEvent<HTMLElement>) => void;
};

export function DayItem({ item, wraps, changes, t, onOpen, onDrop }: DayItemProps) {
  const { markClass, markHandlers } = useDropMark();
  const text = useTaskName(item);
  // Called for tasks without a parent too, because hooks must run in the same order on every
  // render.
  const parentText = useTaskName(item.parent);
  const label = item.parent ? `${parentText} · ${text}` : text;
  // An open step of an archived task counts as closed here, so it is dimmed and struck through
  // although its checkbox is not ticked.
  const isDone = isClosed(item);
  const time = getTimeOfDay(item.dueDate);

  return (
    // biome-ignore lint/a11y: the button inside opens the item for the keyboard.
    <li
      {...getScheduleDataAttributes(item)}
      {...markHandlers}
      draggable
      title={label}
      onDragStart={(event) => changes.startCalendarDrag(event, item)}
      onDrop={onDrop}
      onClick={(event) => {
        // Otherwise the click would reach the day cell too, which selects the day or opens its
        // list.
        event.stopPropagation();
        onOpen();
      }}
      onDoubleClick={(event) => event.stopPropagation()}
      className={`relative flex min-h-6 shrink-0 cursor-pointer select-none items-start gap-0.5 rounded-md px-1 text-hint ${getTagColorClasses(item.colorClass ?? item.mainTaskColor, 'bg-surface')} ${isDone ? 'opacity-55' : ''} ${markClass}`}
    >
      <button
        type="button"
        aria-label={label}
        className="-outline-offset-2 pointer-events-none absolute inset-0 rounded-md"
      />
      <ItemCheckbox
        item={item}
        changes={changes}
        t={t}
        className="h-6! w-5! @max-[5rem]/day:hidden"
      />
      <PressableText
        className={`ph-no-capture min-w-0 grow py-1 ${wraps ? 'break-words' : 'truncate @max-[5rem]/day:text-clip'} ${isDone ? 'line-through' : ''}`}
      >
        {time && (
          <span className="me-1 text-[10px] tabular-nums @max-[5rem]/day:hidden">{time}</span>
        )}
        {text}
        {item.parent && ` · ${parentText}`}
      </PressableText>
    </li>
  );
}
