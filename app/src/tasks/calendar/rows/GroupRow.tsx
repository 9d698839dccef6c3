import type { TFunction } from 'i18next';
import { type DragEvent, memo, useLayoutEffect, useRef, useState } from 'react';
import { getScheduleDataAttributes } from '../../../records/task/taskDragPayload';
import { useEditedPart } from '../../pieces/useTextEditing';
import type { CalendarItem } from '../calendarItems';
import type { CalendarChanges } from '../changes/useCalendarChanges';
import { useDropMark } from '../useDropMark';
import { ClosedRow } from './ClosedRow';
import { focusRow } from './focusRow';
import { OpenRow } from './OpenRow';

type GroupRowProps = {
  item: CalendarItem;
  isExpanded: boolean;
  onExpand: (item: CalendarItem | null) => void;
  onDrop: (event: DragEvent<HTMLElement>, target: CalendarItem) => void;
  selectedDay: string;
  changes: CalendarChanges;
  t: TFunction;
};

/** A group may have a thousand rows, so each renders again only when its own item or state changes. */
export const GroupRow = memo(function GroupRow({
  item,
  isExpanded,
  onExpand,
  onDrop,
  selectedDay,
  changes,
  t,
}: GroupRowProps) {
  const { markClass, markHandlers } = useDropMark();
  const owner = getOwner(item);
  const isEdited = useEditedPart(owner.id) !== undefined;
  const [isFolded, setIsFolded] = useState(false);
  const row = useRef<HTMLLIElement>(null);
  const hasFocus = useRef(false);

  // When the row opens or closes, the element that had the focus is removed, so the new row gets it.
  // biome-ignore lint/correctness/useExhaustiveDependencies: these replace the content of the row.
  useLayoutEffect(() => {
    if (!hasFocus.current || document.activeElement !== document.body) return;
    focusRow(row.current);
  }, [isExpanded, isEdited]);

  useLayoutEffect(() => {
    if (isExpanded) row.current?.scrollIntoView({ block: 'nearest' });
  }, [isExpanded]);

  return (
    <li
      ref={row}
      data-record-id={owner.id}
      onFocus={() => {
        hasFocus.current = true;
      }}
      onBlur={() => {
        hasFocus.current = false;
      }}
      {...getScheduleDataAttributes(item)}
      {...markHandlers}
      draggable={!(isExpanded && isEdited)}
      onDragStart={(event) => changes.startCalendarDrag(event, item)}
      onDrop={(event) => onDrop(event, item)}
      onPointerLeave={() => setIsFolded(false)}
      className={`touch-manipulation rounded-control ${markClass}`}
    >
      {isExpanded ? (
        <OpenRow
          task={owner}
          selectedDay={selectedDay}
          changes={changes}
          onCollapse={(event) => {
            // The delete button appears where the mouse has just clicked, so it is disabled until
            // the mouse has left the row.
            setIsFolded((event.nativeEvent as PointerEvent).pointerType === 'mouse');
            onExpand(null);
          }}
        />
      ) : (
        <ClosedRow
          item={item}
          canDelete={!isFolded}
          changes={changes}
          t={t}
          onExpand={() => onExpand(item)}
        />
      )}
    </li>
  );
});

/** The task that opens for an item. For a step, this is the task that it belongs to. */
function getOwner(item: CalendarItem): CalendarItem {
  if (!item.parent) return item;
  return { ...item.parent, type: 'task', status: item.parentArchived ? 'archived' : 'active' };
}
