import { flattenTasks } from '../../utils/taskIdentity';
import { perObject } from '../perObject';
import type { Task, TaskId } from './task';

type Collections = readonly (readonly Task[])[];

/** The smallest whole number from now in milliseconds on that no record and no reserved id has. */
export function nextFreeTaskId(
  collections: Collections,
  reservedIds: readonly TaskId[] = [],
  start = Date.now(),
): number | null {
  if (!Array.isArray(collections) || !Array.isArray(reservedIds)) return null;
  return freeTaskIds(collections, reservedIds, start).next().value ?? null;
}

/** One free id after the other; the lists are read only once for all of them. */
export function* freeTaskIds(
  collections: Collections,
  reservedIds: readonly TaskId[],
  start: number,
): Generator<number, undefined> {
  // Hardly any id lies ahead, and thousands of them are slow to turn into texts.
  const isAhead = (id: TaskId) => Number(id) >= start;
  const used = [reservedIds, ...collections.map(getIds)];
  const taken = new Set(used.flatMap((ids) => ids.filter(isAhead)).map(String));
  for (let id = start; id >= 0 && Number.isSafeInteger(id); id += 1) {
    if (!taken.has(String(id))) yield id;
  }
}

/** Links may still lead to them. */
export const getFormerIds = perObject((tasks: readonly Task[]) =>
  flattenTasks(tasks).flatMap(({ previousTaskIds }) => previousTaskIds ?? []),
);

const getIds = perObject((tasks: readonly Task[]) => flattenTasks(tasks).map(({ id }) => id));
