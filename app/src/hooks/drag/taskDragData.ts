import type { TaskDragPayload } from '../../records/task/taskDragPayload';
import { type DragStart, setTaskDragImage, type TaskDragImage } from './setTaskDragImage';

/** Until the drop, a page can only read the types of the dragged data. This one means a task. */
export const TASK_DRAG_MIME = 'application/x-tavrin-task-drag';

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
