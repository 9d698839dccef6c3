import { memo, useLayoutEffect, useRef } from 'react';
import { useMountedRows } from '../../../hooks/useMountedRows';
import { useTouchDevice } from '../../../hooks/useTouchDevice';
import type { Task, TaskId } from '../../../records/task/task';
import { idEquals } from '../../../utils/taskIdentity';
import { countFirstRows } from '../../../writing/returnToField';
import type { TaskListDrag } from '../../drag/taskListDrag';
import type { RowActions } from './rowActions';
import { TaskRow } from './TaskRow';
import { findRow, useRowFocus } from './useRowFocus';

const FIRST_ROWS = 40;
/** The height of the fade at the end of the list. */
const FADE_PX = 20;

type TaskRowsProps = Partial<TaskListDrag> & {
  /** The tasks of the page. */
  tasks: readonly Task[];
  /** The only one of them that solo focus or a preview shows. Null shows all. */
  onlyId: TaskId | null;
  expandedId: TaskId | null;
  /** The id of the task that a link leads to. The list scrolls to it when it opens. */
  linkId: string | null;
  isPreview: boolean;
  actions: RowActions;
};

export const TaskRows = memo(function TaskRows({
  tasks,
  onlyId,
  expandedId,
  linkId,
  isPreview,
  actions,
  ...drag
}: TaskRowsProps) {
  const list = useRef<HTMLUListElement>(null);
  const isTouch = useTouchDevice();
  const focus = useRowFocus(list, tasks, expandedId);
  const { count, endRef, isComplete, mountTo } = useMountedRows(tasks.length, () =>
    countFirstRows(tasks, FIRST_ROWS),
  );

  const isLinked = linkId !== null && idEquals(expandedId, linkId);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the list scrolls to the task once, not at every change.
  useLayoutEffect(() => {
    if (!isLinked || !list.current) return;
    mountTo(tasks.findIndex(({ id }) => idEquals(id, linkId)));
    return keepInView(list.current, linkId);
  }, [isLinked]);

  return (
    <ul
      ref={list}
      {...focus}
      data-touch={isTouch || undefined}
      className={`flex flex-wrap items-start justify-center gap-x-2.5 gap-y-3.5 ${isPreview ? '' : 'px-2 pt-2'} ${onlyId === null || isPreview ? '' : 'my-auto'}`}
    >
      {tasks.slice(0, onlyId === null ? count : undefined).map((task, index) => {
        if (onlyId !== null && !idEquals(task.id, onlyId)) return null;
        const isExpanded = idEquals(task.id, expandedId);
        return (
          <TaskRow
            key={task.id}
            task={task}
            index={index}
            isExpanded={isExpanded}
            actions={actions}
            draggable={onlyId === null}
            dragLook={getDragLook(task, drag)}
            drag={isExpanded ? drag : null}
            previewId={isPreview ? linkId : null}
          />
        );
      })}
      {!isComplete && <li ref={endRef} aria-hidden className="w-full" />}
    </ul>
  );
});

function getDragLook(
  { id, done }: Task,
  { draggedTaskId, hoveredTaskId, draggedSubtaskId, hoveredSubtaskId }: Partial<TaskListDrag>,
): string {
  if (idEquals(id, draggedTaskId)) {
    return `touch-none outline-2 outline-sky outline-dashed opacity-80 shadow-popover ${done === true ? 'scale-96' : 'scale-98'}`;
  }
  // While a step is dragged over another step, only that step is marked, not the task around it.
  const isSorted = draggedSubtaskId != null && hoveredSubtaskId != null;
  return !isSorted && idEquals(id, hoveredTaskId)
    ? 'touch-manipulation scale-103 ring-2 ring-accent'
    : 'touch-manipulation';
}

/**
 * Scrolls to the row of a task, and again whenever the list changes its height, until the user
 * scrolls or presses something. Rows get their true heights only when they come into view, and move
 * those below them.
 */
function keepInView(list: Element, id: TaskId): () => void {
  const observer = new ResizeObserver(() => {
    const row = findRow(list, id);
    scrollToRow(row?.querySelector('[aria-current]') ?? row);
  });
  observer.observe(list);
  const stop = () => observer.disconnect();
  const once = { once: true, capture: true };
  for (const event of ['wheel', 'pointerdown', 'keydown'])
    window.addEventListener(event, stop, once);
  return stop;
}

/** Scrolls the list as far as needed to show the row, and nothing around the list. */
function scrollToRow(row: Element | null) {
  const area = row?.closest('[data-scroll-axis]');
  if (!row || !area) return;
  const { top, bottom } = row.getBoundingClientRect();
  const view = area.getBoundingClientRect();
  const end = view.bottom - FADE_PX;
  if (top < view.top) area.scrollTop -= view.top - top;
  else if (bottom > end) area.scrollTop += Math.min(bottom - end, top - view.top);
}
