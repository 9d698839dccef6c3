import { isRecord } from '../../utils/isRecord';
import {
  aFlag,
  aNumber,
  anId,
  aShownText,
  aText,
  aTime,
  listOf,
  orNull,
  readFields,
} from '../read/readFields';
import { readList } from '../read/readList';
import type { Task } from './task';

/** The tasks of a stored list, whatever an import, a sync or an older version left in it. */
export const readTasks = (stored: unknown): readonly Task[] =>
  readList(stored, (entry) => readTask(entry));

function readTask(stored: unknown, depth = 0): Task | undefined {
  if (!isRecord(stored) || !Object.keys(stored).length) return;
  const task = readFields<Partial<Task>>(stored, FIELDS);
  const readStep = (step: unknown) => readTask(step, depth + 1);
  // No list that a person made is that deep, and every walk through it would run out of stack.
  const subtasks = depth < 100 ? listOf(readStep)(task.subtasks) : undefined;
  const { id, text = '' } = task;
  const isSound = id !== undefined && text === task.text && subtasks === task.subtasks;
  if (isSound) return task as Task;
  return { ...task, id: id ?? `unnamed-${text}`, text, subtasks } as Task;
}

const aTimeOrNull = orNull(aTime);
const aTextOrNull = orNull(aText);

const FIELDS = {
  id: anId,
  text: aShownText,
  done: aFlag,
  completedAt: aTimeOrNull,
  createdAt: aTime,
  updatedAt: aTime,
  order: aNumber(),
  orderUpdatedAt: aTime,
  partition: aTextOrNull,
  dueDate: aTextOrNull,
  colorClass: aText,
  sizeClass: aText,
  rotation: aNumber(-360, 360),
  liked: aFlag,
  archivedAt: aTimeOrNull,
  cancelledAt: aTimeOrNull,
  lifecycleEvents: listOf((event) => (isRecord(event) ? event : undefined)),
  previousTaskIds: listOf(anId),
  boardItemIds: listOf(anId),
  calendarOrder: orNull(aNumber()),
};
