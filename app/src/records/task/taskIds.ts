import { flattenTasks } from '../../utils/taskIdentity';
import { perObject } from '../perObject';
import type { Task, TaskId } from './task';

type Collections = readonly (readonly Task[])[];

/**
 * The smallest free id that is not below `start`, which is the current time in milliseconds. Null
 * if there is none.
 */
export function nextFreeTaskId(
  collections: Collections,
  reservedIds: readonly TaskId[] = [],
  start = Date.now(),
): number | null {
  if (!Array.isArray(collections) || !Array.isArray(reservedIds)) return null;
  return freeTaskIds(collections, reservedIds, start).next().value ?? null;
}

/** Yields one free id after the other. The lists are read only once for all of them. */
export function* freeTaskIds(
  collections: Collections,
  reservedIds: readonly TaskId[],
  start: number,
): Generator<number, undefined> {
  // Only ids from `start` on matter. They are sorted out first, because turning thousands of ids
  // into texts is slow.
  const isAhead = (id: TaskId) => Number(id) >= start;
  const used = [reservedIds, ...collections.map(getIds)];
  const taken = new Set(used.flatMap((ids) => ids.filter(isAhead)).map(String));
  for (let id = start; id >= 0 && Number.isSafeInteger(id); id += 1) {
    if (!taken.has(String(id))) yield id;
  }
}

/** The former ids of these tasks. Links may still use them, so no other task may get them. */
export const getFormerIds = perObject((tasks: readonly Task[]) =>
  flattenTasks(tasks).flatMap(({ previousTaskIds }) => previousTaskIds ?? []),
);

const getIds = perObject((tasks: readonly Task[]) => flattenTasks(tasks).map(({ id }) => id));
