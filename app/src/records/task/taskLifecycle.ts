import { parseStoredDate } from '../../utils/dateUtils';
import { getTaskDisplayCreatedAt } from './creationTime';
import type { LifecycleEvent, Task } from './task';

export function getLifecycleEvents(task: Task): LifecycleEvent[] {
  const stored = Array.isArray(task.lifecycleEvents) ? task.lifecycleEvents : [];
  const events = stored.filter((event) => TYPES.includes(event?.type) && parseStoredDate(event.at));
  // Tasks that were cancelled by an older version have no event, only the time.
  return task.cancelledAt && parseStoredDate(task.cancelledAt)
    ? withEvent(events, task, 'cancelled', task.cancelledAt)
    : events;
}

export function addLifecycleEvent(task: Task, type: LifecycleEvent['type'], at: string): Task {
  return { ...task, lifecycleEvents: withEvent(getLifecycleEvents(task), task, type, at) };
}

/**
 * A task as it stands among the cancelled ones. `fields` are those that only some ways of cancelling
 * change, such as a new id.
 */
export function toCancelledTask(task: Task, at: string, fields: Partial<Task> = {}): Task {
  // Read before the new id is set, since the id of an older task is its creation time.
  const createdAt = getTaskDisplayCreatedAt(task) ?? task.createdAt;
  return addLifecycleEvent({ ...task, createdAt, cancelledAt: at, ...fields }, 'cancelled', at);
}

const TYPES = ['cancelled', 'restored'];

function withEvent(
  events: LifecycleEvent[],
  { id }: Task,
  type: LifecycleEvent['type'],
  at: string,
): LifecycleEvent[] {
  return events.some((event) => event.type === type && event.at === at)
    ? events
    : [...events, { id: `${type}:${id}:${at}`, type, at }];
}
