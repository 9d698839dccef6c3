import { idEquals } from '../utils/taskIdentity';

type Id = number | string;

/** Moves a record to the place of another one. Null if one of the two is missing. */
export function moveTo<Item extends { id: Id }>(
  list: readonly Item[],
  id: Id,
  targetId: Id,
): Item[] | null {
  const from = list.findIndex((item) => idEquals(item.id, id));
  const to = list.findIndex((item) => idEquals(item.id, targetId));
  const item = list[from];
  return item && to >= 0 ? list.toSpliced(from, 1).toSpliced(to, 0, item) : null;
}
