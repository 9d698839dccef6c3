import { type DragEvent, memo, useLayoutEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useMountedRows } from '../../../hooks/useMountedRows';
import { useStableFunctions } from '../../../hooks/useStableFunctions';
import type { TaskId } from '../../../records/task/task';
import { isTextEntryTarget } from '../../../services/isTextEntryTarget';
import { idEquals } from '../../../utils/taskIdentity';
import { type CalendarItem, getCalendarItemKey } from '../calendarItems';
import type { CalendarChanges } from '../changes/useCalendarChanges';
import { focusRow } from './focusRow';
import { GroupRow } from './GroupRow';

type TaskGroupRowsProps = {
  items: readonly CalendarItem[];
  /** The task whose row is open; for a sub-task it is the parent. */
  expandedId: TaskId | null;
  /** The same function over all renders. */
  onExpand: (taskId: TaskId | null) => void;
  /** The selected day as `YYYY-MM-DD`. */
  selectedDay: string;
  changes: CalendarChanges;
};

/** The rows of one group beside the calendar. A task that is open in two groups is edited in one. */
export const TaskGroupRows = memo(function TaskGroupRows({
  items,
  expandedId,
  onExpand,
  selectedDay,
  changes,
}: TaskGroupRowsProps) {
  const { t } = useTranslation();
  const [pressedKey, setPressedKey] = useState('');
  const { count, endRef, isComplete } = useMountedRows(items.length, 20);
  const { expand, drop } = useStableFunctions({
    expand(item: CalendarItem | null) {
      if (item) setPressedKey(getCalendarItemKey(item));
      onExpand(item && (item.parentId ?? item.id));
    },
    drop: (event: DragEvent<HTMLElement>, target: CalendarItem) =>
      changes.reorderCalendarItems(event, items, target),
  });
  const list = useRef<HTMLUListElement>(null);
  const focusedIndex = useRef(-1);
  const expanded = findExpanded();
  // A day opens it from afar.
  const shown = Math.max(count, expanded ? items.indexOf(expanded) + 1 : 0);

  // A row that goes away takes the focus with it, and the keyboard goes on in the one that follows.
  useLayoutEffect(() => {
    if (focusedIndex.current < 0 || document.activeElement !== document.body) return;
    focusRow(list.current?.children[Math.min(focusedIndex.current, items.length - 1)]);
  }, [items]);

  return (
    <ul
      ref={list}
      onFocus={({ currentTarget, target }) => {
        const rows = [...currentTarget.children];
        focusedIndex.current = rows.findIndex((row) => row.contains(target));
      }}
      onBlur={() => {
        focusedIndex.current = -1;
      }}
      onDragStartCapture={keepEditor}
      className="flex flex-col gap-1.5"
    >
      {items.slice(0, shown).map((item) => (
        <GroupRow
          key={getCalendarItemKey(item)}
          item={item}
          isExpanded={item === expanded}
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

  /** A day may hold several steps of one task: the task opens in the row that was pressed. */
  function findExpanded(): CalendarItem | undefined {
    if (expandedId === null) return undefined;
    const rows = items.filter(({ parentId, id }) => idEquals(parentId ?? id, expandedId));
    return (
      rows.find((item) => getCalendarItemKey(item) === pressedKey) ??
      rows.find(({ type }) => type === 'task') ??
      rows[0]
    );
  }
});

/** While a text is edited, a drag selects in it and takes no row away from under it. */
function keepEditor(event: DragEvent) {
  const focused = document.activeElement;
  if (!event.currentTarget.contains(focused) || !isTextEntryTarget(focused)) return;
  event.preventDefault();
  event.stopPropagation();
}
