import { getTaskLabel } from '../reference/getTaskLabel';
import type { TaskId } from './task';

/** What a dragged task carries to the place where it is dropped. */
export type TaskDragPayload = {
  /** For a sub-task, the id of its parent. */
  taskId: TaskId;
  subtaskId: TaskId | null;
  type: 'task' | 'subtask';
  status: string;
  /** The due date when the drag began. */
  originDate: string | null;
};

type PayloadFields = Pick<TaskDragPayload, 'taskId'> & {
  [Field in keyof TaskDragPayload]?: TaskDragPayload[Field] | null;
};

type ScheduledItem = {
  id: TaskId;
  text: string;
  type?: TaskDragPayload['type'];
  /** The task that a sub-task belongs to. */
  parentId?: TaskId;
  status?: string;
  dueDate?: string | null;
};

export function createSchedulePayload(fields: PayloadFields): TaskDragPayload {
  const { taskId, subtaskId = null, type, status, originDate = null } = fields;
  return {
    taskId,
    subtaskId,
    type: type ?? (subtaskId === null ? 'task' : 'subtask'),
    status: status ?? 'active',
    originDate,
  };
}

/** Attributes for a row that can be dragged onto a day. */
export function getScheduleDataAttributes(item: ScheduledItem) {
  const payload = createSchedulePayload({
    taskId: item.parentId ?? item.id,
    subtaskId: item.type === 'subtask' ? item.id : null,
    status: item.status,
    originDate: item.dueDate,
  });
  return {
    'data-schedule-payload': JSON.stringify(payload),
    'data-schedule-text': getTaskLabel(item),
  };
}

/**
 * Reads the task that a drag carries. Null if there is none, because a drag may come from any page
 * or program.
 */
export function readTaskDragPayload(text: string): TaskDragPayload | null {
  const { taskId, subtaskId = null, type = null, status = null, originDate = null } = parse(text);
  const isSound =
    isTaskId(taskId) &&
    (subtaskId === null || isTaskId(subtaskId)) &&
    (type === null || type === 'task' || type === 'subtask') &&
    (status === null || typeof status === 'string') &&
    (originDate === null || typeof originDate === 'string');
  return isSound ? createSchedulePayload({ taskId, subtaskId, type, status, originDate }) : null;
}

function parse(text: string): Record<string, unknown> {
  try {
    return JSON.parse(text) ?? {};
  } catch {
    return {};
  }
}

function isTaskId(id: unknown): id is TaskId {
  return typeof id === 'number' || (typeof id === 'string' && id !== '');
}
