import { asTaskList, type Task, type TaskId, type TaskPartition } from '../../records/task/task';
import { getTaskPartition } from '../../records/task/taskPartition';
import { idEquals } from '../../utils/taskIdentity';
import type { TaskMoves } from '../braindump/taskOperations';

/** What the task list shows at this moment. */
export type ShownTaskList = {
  /** The tasks in the order of their rows. */
  rows: readonly Task[];
  expandedTask: Task | null;
  page: TaskPartition;
  operations: TaskMoves;
};

/**
 * The state of a drag, which rows and page dots show. Ids may be texts here: compare them with
 * `idEquals`.
 */
export type TaskListDrag = {
  draggedTaskId: TaskId | null;
  /** The row whose place the drag would take, at first its own. */
  hoveredTaskId: TaskId | null;
  pressedSubtaskId: TaskId | null;
  draggedSubtaskId: TaskId | null;
  hoveredSubtaskId: TaskId | null;
  /** The page of the dragged task, and the other page on whose dot it is held. */
  sourcePage: TaskPartition | null;
  targetPage: TaskPartition | null;
};

export const AT_REST: TaskListDrag = {
  draggedTaskId: null,
  hoveredTaskId: null,
  pressedSubtaskId: null,
  draggedSubtaskId: null,
  hoveredSubtaskId: null,
  sourcePage: null,
  targetPage: null,
};

/** What a press took hold of: a task, or a sub-task of the expanded one. */
export type Grabbed = { task: Task; subtask?: Task };

export function grabAt(element: Element, { rows, expandedTask }: ShownTaskList): Grabbed | null {
  const { taskId, subtaskId } = readMarks(element);
  const steps = asTaskList(expandedTask?.subtasks);
  const subtask = steps[indexOfId(steps, subtaskId)];
  if (expandedTask && subtask) return { task: expandedTask, subtask };
  const task = rows[indexOfId(rows, taskId)];
  return task ? { task } : null;
}

export function beginDrag({ task, subtask }: Grabbed): TaskListDrag {
  if (subtask) return { ...AT_REST, draggedSubtaskId: subtask.id, hoveredSubtaskId: subtask.id };
  const sourcePage = getTaskPartition(task);
  return { ...AT_REST, draggedTaskId: task.id, hoveredTaskId: task.id, sourcePage };
}

/** The state of the drag after it has moved over this element, or out of the window. */
export function passOver(
  element: Element | null,
  drag: TaskListDrag,
  expandedTask: Task | null,
): TaskListDrag {
  const { isInList, page, taskId, subtaskId, parentId } = readMarks(element);
  const { draggedTaskId, draggedSubtaskId, hoveredTaskId, hoveredSubtaskId } = drag;
  const isTaskDrag = draggedTaskId !== null;
  if (!isInList) {
    const isOtherPage = isTaskDrag && page && page !== 'all' && page !== drag.sourcePage;
    return {
      ...drag,
      targetPage: isOtherPage ? page : null,
      // Its own place, so that a drop outside of the list moves nothing.
      hoveredTaskId: draggedTaskId,
      hoveredSubtaskId: draggedSubtaskId,
    };
  }
  // Beside the rows, a task would still take the place of the last one, but not go into the open task.
  const hasLeftExpanded = isTaskDrag && !taskId && idEquals(hoveredTaskId, expandedTask?.id);
  // Over the steps of another task, a dragged step keeps its last place among its own siblings.
  const keepsPlace = !isTaskDrag && parentId && !idEquals(parentId, expandedTask?.id);
  return {
    ...drag,
    targetPage: null,
    hoveredTaskId: hasLeftExpanded ? draggedTaskId : (taskId ?? hoveredTaskId),
    hoveredSubtaskId: keepsPlace ? hoveredSubtaskId : (subtaskId ?? null),
  };
}

/** Makes the change that rows and page dots have shown during the drag. */
export function dropGrabbed(drag: TaskListDrag, list: ShownTaskList) {
  if (drag.draggedSubtaskId === null) dropTask(drag, list);
  else dropSubtask(drag, list);
}

function dropTask(
  { draggedTaskId, hoveredTaskId, hoveredSubtaskId, targetPage }: TaskListDrag,
  { rows, expandedTask, page, operations }: ShownTaskList,
) {
  const from = indexOfId(rows, draggedTaskId);
  const to = indexOfId(rows, hoveredTaskId);
  const task = rows[from];
  if (!task) return;
  const isOverExpanded = hoveredSubtaskId !== null || idEquals(hoveredTaskId, expandedTask?.id);
  const fits = !idEquals(task.id, expandedTask?.id) && !asTaskList(task.subtasks).length;

  if (targetPage) operations.moveTaskToPage(task.id, targetPage);
  else if (expandedTask && isOverExpanded && fits) {
    const index = indexOfId(asTaskList(expandedTask.subtasks), hoveredSubtaskId);
    operations.demoteTask(task, expandedTask, index < 0 ? null : index);
  } else if (to >= 0 && to !== from) operations.reorderVisibleTasks(page, from, to);
}

function dropSubtask(
  { draggedSubtaskId, hoveredTaskId, hoveredSubtaskId }: TaskListDrag,
  { rows, expandedTask, operations }: ShownTaskList,
) {
  const steps = asTaskList(expandedTask?.subtasks);
  const from = indexOfId(steps, draggedSubtaskId);
  const to = indexOfId(steps, hoveredSubtaskId);
  const subtask = steps[from];
  if (!expandedTask || !subtask) return;
  if (hoveredSubtaskId === null) {
    const target = rows[indexOfId(rows, hoveredTaskId)];
    operations.promoteSubtask(expandedTask, subtask, target?.id ?? null);
  } else if (to >= 0 && to !== from) operations.reorderSubtasks(expandedTask.id, from, to);
}

function readMarks(element: Element | null) {
  const find = (mark: string) => element?.closest<HTMLElement>(`[data-braindump-${mark}]`)?.dataset;
  const step = find('subtask-id');
  return {
    isInList: find('list') !== undefined,
    page: find('page-id')?.braindumpPageId as TaskPartition | undefined,
    taskId: find('task-id')?.braindumpTaskId,
    subtaskId: step?.braindumpSubtaskId,
    parentId: step?.braindumpSubtaskTaskId,
  };
}

function indexOfId(tasks: readonly Task[], id: TaskId | null | undefined): number {
  return tasks.findIndex((task) => idEquals(task.id, id));
}
