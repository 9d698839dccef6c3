/*
 * Checks that a task's cancellations and restorations are read as one list of events, in which a
 * type and time occur once, and that broken entries are dropped.
 */
import { expect, test } from 'vitest';
import type { Task } from './task';
import { addLifecycleEvent, getLifecycleEvents } from './taskLifecycle';

const at = '2026-09-18T08:24:00.000Z';
const later = '2026-09-19T08:24:00.000Z';
const event = (type: 'cancelled' | 'restored', time: string) => ({
  id: `${type}:7:${time}`,
  type,
  at: time,
});

// `cancelledAt` alone already yields the event, so adding the same cancellation again finds it
// there.
test('a task that an older version cancelled gets its event once', () => {
  const task: Task = { id: 7, text: 'Old', cancelledAt: at };
  expect(getLifecycleEvents(task)).toEqual([event('cancelled', at)]);
  const again = addLifecycleEvent(addLifecycleEvent(task, 'cancelled', at), 'restored', later);
  expect(again.lifecycleEvents).toEqual([event('cancelled', at), event('restored', later)]);
});

// One entry each has an unknown type, an unreadable time and no object at all.
test('unreadable events are left out', () => {
  const lifecycleEvents = [{ id: 'x', type: 'moved', at }, { ...event('restored', 'soon') }, null];
  const task = { id: 7, text: 'Odd', lifecycleEvents } as unknown as Task;
  expect(getLifecycleEvents(task)).toEqual([]);
});
