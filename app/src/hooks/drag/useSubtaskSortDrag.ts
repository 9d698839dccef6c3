/*
 * Adapts the general reorder drag to sub-tasks. The task id travels as the dragged item, so a drop
 * can report it together with both indices, while a ref holds the same id for the comparison made
 * when the pointer enters another place.
 */
import { type DragEvent, useRef } from 'react';
import type { TaskId } from '../../records/task/task';
import { idEquals } from '../../utils/taskIdentity';
import { type StopPropagation, useReorderDrag } from './useReorderDrag';

type SubtaskSortDrag = {
  onDragStartData?: (event: DragEvent<HTMLElement>, taskId: TaskId, subIndex: number) => void;
  onReorder: (move: { taskId: TaskId; fromIndex: number; toIndex: number }) => void;
  /** Whether only the places within the same task count. */
  guardTaskMatch?: boolean;
  stopPropagation?: StopPropagation;
};

/** Moves a sub-task within its task. */
export function useSubtaskSortDrag({
  onDragStartData,
  onReorder,
  guardTaskMatch = true,
  stopPropagation,
}: SubtaskSortDrag) {
  const draggedIn = useRef<TaskId>(null);
  const sort = useReorderDrag<TaskId>({
    onDragStartData,
    onReorder: ({ item: taskId, fromIndex, toIndex }) => onReorder({ taskId, fromIndex, toIndex }),
    stopPropagation,
  });

  return {
    handleDragStart(event: DragEvent<HTMLElement>, taskId: TaskId, subIndex: number) {
      draggedIn.current = taskId;
      sort.handleDragStart(event, subIndex, taskId);
    },
    handleDragEnter(event: DragEvent, taskId: TaskId, subIndex: number) {
      // Indices start anew in each task, so index 2 of another task would otherwise pass for index
      // 2 of the dragged one. With the guard on, such a place is reported as null.
      const counts = !guardTaskMatch || idEquals(taskId, draggedIn.current);
      sort.handleDragEnter(event, counts ? subIndex : null);
    },
    handleDragEnd: sort.handleDragEnd,
    resetSort: sort.resetDragState,
  };
}
