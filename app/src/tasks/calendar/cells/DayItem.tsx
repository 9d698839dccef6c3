import { type DragEvent, memo } from 'react';
import { useTranslation } from 'react-i18next';
import { getTagColorClasses } from '../../../records/task/stickyStyle';
import { getScheduleDataAttributes } from '../../../records/task/taskDragPayload';
import { Checkbox } from '../../../ui/Checkbox';
import { getTaskLabel } from '../../pieces/getTaskLabel';
import { type CalendarItem, getTimeOfDay, isClosed } from '../calendarItems';
import type { CalendarChanges } from '../changes/useCalendarChanges';
import { useDropMark } from './useDropMark';

type DayItemProps = {
  item: CalendarItem;
  wraps: boolean;
  changes: CalendarChanges;
  onOpen: (item: CalendarItem) => void;
  /** Takes a drop that puts the items of the day in order, and leaves others to the day. */
  onDrop: (event: DragEvent<HTMLElement>, item: CalendarItem) => void;
};

/** Hundreds of these are on the page: each is as light as it can be. */
export const DayItem = memo(function DayItem({
  item,
  wraps,
  changes,
  onOpen,
  onDrop,
}: DayItemProps) {
  const { t } = useTranslation();
  const { markClass, markHandlers, clearMark } = useDropMark();
  const text = getTaskLabel(item);
  const label = item.parentText === undefined ? text : `${item.parentText} · ${text}`;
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
      onDragEnd={clearMark}
      onDrop={(event) => {
        clearMark();
        onDrop(event, item);
      }}
      onClick={(event) => {
        event.stopPropagation();
        onOpen(item);
      }}
      onDoubleClick={(event) => event.stopPropagation()}
      className={`relative flex min-h-6 cursor-pointer select-none items-start rounded-md ps-0.5 pe-1 text-hint ${getTagColorClasses(item.colorClass ?? item.mainTaskColor)} ${isDone ? 'opacity-55' : ''} ${markClass ?? ''}`}
    >
      <button
        type="button"
        aria-label={label}
        className="pointer-events-none absolute inset-0 rounded-md"
      />
      {/* A drag that begins here would be the item's. */}
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it only keeps a drag from starting. */}
      <span draggable onDragStart={stopDrag} className="@max-[5rem]/day:hidden">
        <Checkbox
          variant="brainDump"
          shape={item.type === 'subtask' ? 'circle' : 'square'}
          checked={isDone}
          ariaLabel={`${t(isDone ? 'calendar.markUndone' : 'calendar.markDone')}: ${text}`}
          onChange={(event) => changes.toggleCalendarItem(event, item)}
          className="scale-85"
        />
      </span>
      <span
        className={`ph-no-capture min-w-0 grow py-1 ${wraps ? 'break-words' : 'truncate'} ${isDone ? 'line-through' : ''}`}
      >
        {time && <span className="me-1 tabular-nums opacity-70">{time}</span>}
        {text}
        {item.parentText !== undefined && <span className="opacity-70"> · {item.parentText}</span>}
      </span>
    </li>
  );
});

function stopDrag(event: DragEvent) {
  event.preventDefault();
  event.stopPropagation();
}
