import type { DragEvent } from 'react';
import type { TaskDragPayload } from '../../records/task/taskDragPayload';
import { type DragStart, setTaskDragImage, type TaskDragImage } from './setTaskDragImage';

/** Only a drag's types can be read while it is on its way, so they say what it carries. */
export const TASK_DRAG_MIME = 'application/x-tavrin-task-drag';
export const SORT_DRAG_MIME = 'application/x-tavrin-sort-drag';

export function setTaskDragData(
  event: DragStart,
  payload: TaskDragPayload | null,
  image?: TaskDragImage,
) {
  const { dataTransfer } = event;
  if (!dataTransfer) return;
  if (payload) {
    dataTransfer.setData('application/json', JSON.stringify(payload));
    dataTransfer.setData(TASK_DRAG_MIME, '1');
  }
  dataTransfer.effectAllowed = 'move';
  if (image) setTaskDragImage(event, image);
}

/** Marks a drag that only sorts a list, so that nothing outside the list takes it. */
export function setSortDragData({ dataTransfer }: DragEvent<HTMLElement>) {
  if (!dataTransfer) return;
  dataTransfer.setData(SORT_DRAG_MIME, '1');
  dataTransfer.effectAllowed = 'move';
}
