import { memo, useLayoutEffect, useRef } from 'react';
import { useMountedRows } from '../../../hooks/useMountedRows';
import { useTouchDevice } from '../../../hooks/useTouchDevice';
import type { Task, TaskId } from '../../../records/task/task';
import { idEquals } from '../../../utils/taskIdentity';
import type { TaskListDrag } from '../../drag/taskListDrag';
import type { RowActions } from './rowActions';
import { TaskRow } from './TaskRow';
import { findRow, useRowFocus } from './useRowFocus';

/** The notes fade out at the list's end. */
const FADE_PX = 20;

type TaskRowsProps = Partial<TaskListDrag> & {
  /** The page's tasks, and the only one of them that solo focus or a preview shows. */
  tasks: readonly Task[];
  onlyId: TaskId | null;
  expandedId: TaskId | null;
  /** The task that a link leads to is brought into view when it opens. */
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
  const { count, endRef, isComplete, mountTo } = useMountedRows(tasks.length);

  const isLinked = linkId !== null && idEquals(expandedId, linkId);
  // biome-ignore lint/correctness/useExhaustiveDependencies: it is shown once, not at every change.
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
      className={`flex flex-wrap items-start justify-center gap-x-2.5 gap-y-3.5 ${isPreview ? '' : 'px-2 pt-2 pb-5'} ${onlyId === null || isPreview ? '' : 'my-auto'}`}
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
  // Among the other steps of its task, a step marks only its place there.
  const isSorted = draggedSubtaskId != null && hoveredSubtaskId != null;
  return !isSorted && idEquals(id, hoveredTaskId)
    ? 'touch-manipulation scale-103 ring-2 ring-accent'
    : 'touch-manipulation';
}

/**
 * Rows that come into view for the first time take their true sizes then, and push the others on:
 * the list follows its row until the user moves it.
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

/** Moves the list alone, and only as far as needed: the page around it stays where it is. */
function scrollToRow(row: Element | null) {
  const area = row?.closest('[data-scroll-axis]');
  if (!row || !area) return;
  const { top, bottom } = row.getBoundingClientRect();
  const view = area.getBoundingClientRect();
  const end = view.bottom - FADE_PX;
  if (top < view.top) area.scrollTop -= view.top - top;
  else if (bottom > end) area.scrollTop += Math.min(bottom - end, top - view.top);
}
