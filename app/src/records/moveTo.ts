import { idEquals } from '../utils/taskIdentity';

type Id = number | string;

/** Puts a record into another one's place. Null when one of the two is not there any more. */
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
