import type { TFunction } from 'i18next';
import type { DragEvent } from 'react';
import { useTaskName } from '../../references/useTaskName';
import { Checkbox } from '../../ui/Checkbox';
import { type CalendarItem, isClosed } from './calendarItems';
import type { CalendarChanges } from './changes/useCalendarChanges';

type ItemCheckboxProps = {
  item: CalendarItem;
  changes: CalendarChanges;
  /**
   * Passed by the list around, because hundreds of items are rendered at once, and a hook for texts
   * in each of them takes time.
   */
  t: TFunction;
  className?: string;
};

export function ItemCheckbox({ item, changes, t, className }: ItemCheckboxProps) {
  // A step of an archived task can still be open.
  const isDone = item.type === 'subtask' ? item.done === true : isClosed(item);
  const name = useTaskName(item);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: only keeps a drag from moving the row.
    <span draggable onDragStart={stopDrag} className="flex shrink-0">
      <Checkbox
        variant="brainDump"
        shape={item.type === 'subtask' ? 'circle' : 'square'}
        checked={isDone}
        ariaLabel={`${t(isDone ? 'calendar.markUndone' : 'calendar.markDone')}: ${name}`}
        onChange={(event) => changes.toggleCalendarItem(event, item)}
        className={className}
      />
    </span>
  );
}

function stopDrag(event: DragEvent) {
  event.preventDefault();
  event.stopPropagation();
}
