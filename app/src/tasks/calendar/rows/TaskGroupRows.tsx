import { type DragEvent, memo, useLayoutEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { useMountedRows } from '../../../hooks/useMountedRows';
import { useStableFunctions } from '../../../hooks/useStableFunctions';
import { isTextEntryTarget } from '../../../writing/isTextEntryTarget';
import { countFirstRows } from '../../../writing/returnToField';
import { type CalendarItem, getCalendarItemKey } from '../calendarItems';
import type { CalendarChanges } from '../changes/useCalendarChanges';
import { focusRow } from './focusRow';
import { GroupRow } from './GroupRow';

type TaskGroupRowsProps = {
  items: readonly CalendarItem[];
  /** The item whose row is open, in this group or another one. */
  expandedKey: string | null;
  /** Stays the same function over all renders, so that this group need not render again. */
  onExpand: (key: string | null) => void;
  /** The selected day as `YYYY-MM-DD`. */
  selectedDay: string;
  changes: CalendarChanges;
};

/** The rows of one group beside the calendar. */
export const TaskGroupRows = memo(function TaskGroupRows({
  items,
  expandedKey,
  onExpand,
  selectedDay,
  changes,
}: TaskGroupRowsProps) {
  const { t } = useTranslation();
  const { count, endRef, isComplete } = useMountedRows(items.length, () =>
    countFirstRows(items, 20),
  );
  const { expand, drop } = useStableFunctions({
    expand: (item: CalendarItem | null) => onExpand(item && getCalendarItemKey(item)),
    drop: (event: DragEvent<HTMLElement>, target: CalendarItem) =>
      changes.reorderCalendarItems(event, items, target),
  });
  const list = useRef<HTMLUListElement>(null);
  const focusedIndex = useRef(-1);
  const expandedIndex = expandedKey
    ? items.findIndex((item) => getCalendarItemKey(item) === expandedKey)
    : -1;
  // The calendar may have opened a row that is not mounted yet.
  const shown = Math.max(count, expandedIndex + 1);

  // When the row that has the focus is removed, the next row gets it. If the user was writing in
  // the removed row, it does not, because the keys that follow would act on that next row.
  useLayoutEffect(() => {
    if (focusedIndex.current < 0 || document.activeElement !== document.body) return;
    focusRow(list.current?.children[Math.min(focusedIndex.current, items.length - 1)]);
  }, [items]);

  return (
    <ul
      ref={list}
      onFocus={({ currentTarget, target }) => {
        const rows = [...currentTarget.children];
        focusedIndex.current = isTextEntryTarget(target)
          ? -1
          : rows.findIndex((row) => row.contains(target));
      }}
      onBlur={() => {
        focusedIndex.current = -1;
      }}
      onDragStartCapture={keepEditor}
      className="flex flex-col gap-1.5"
    >
      {items.slice(0, shown).map((item, index) => (
        <GroupRow
          key={getCalendarItemKey(item)}
          item={item}
          isExpanded={index === expandedIndex}
          onExpand={expand}
          onDrop={drop}
          selectedDay={selectedDay}
          changes={changes}
          t={t}
        />
      ))}
      {!isComplete && <li ref={endRef} aria-hidden />}
    </ul>
  );
});

/** While a text is edited, a drag selects in this text and does not move the row. */
function keepEditor(event: DragEvent) {
  const focused = document.activeElement;
  if (!event.currentTarget.contains(focused) || !isTextEntryTarget(focused)) return;
  event.preventDefault();
  event.stopPropagation();
}
