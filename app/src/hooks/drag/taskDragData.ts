import type { TaskDragPayload } from '../../records/task/taskDragPayload';
import { type DragStart, setTaskDragImage, type TaskDragImage } from './setTaskDragImage';

/** Only a drag's types can be read while it is on its way, so they say what it carries. */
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
