import { BOARD_KEY, BOARD_RECOVERY_KEY } from '../../utils/boardSync';
import { toTime } from '../../utils/toTime';
import type { SyncedItem } from './mergeSyncedItems';

/** Lists that are shown by time keep that order; all others go by their records' `order`. */
const PLACES: Record<string, (item: SyncedItem) => number> = {
  'nefo-archived-tasks': ({ archivedAt }) => -toTime(archivedAt),
  'nefo-cancelled-tasks': ({ cancelledAt }) => -toTime(cancelledAt),
  [BOARD_KEY]: getCardPlace,
  [BOARD_RECOVERY_KEY]: getCardPlace,
};

function getCardPlace({ createdAt, id }: SyncedItem): number {
  return -(toTime(createdAt) || Number(id) || 0);
}

/** The order follows from the records alone, so that it is the same on every device. */
export function sortItems<Item extends SyncedItem>(key: string, items: readonly Item[]): Item[] {
  const getPlace = PLACES[key] ?? (({ order = Number.MAX_VALUE }) => order);
  return items
    .map((item) => ({ item, place: getPlace(item) }))
    .sort((left, right) => left.place - right.place || compareIds(left.item.id, right.item.id))
    .map(({ item }) => item);
}

/** Ids are times, and the newest record stands first. */
function compareIds(left: number | string = '', right: number | string = ''): number {
  if (typeof left === 'number' && typeof right === 'number') return right - left;
  if (typeof left !== typeof right) return typeof left === 'number' ? -1 : 1;
  return left < right ? 1 : -1;
}

/** Gives each record without an `order` one between its neighbours, where the list goes by it. */
export function withPlaces<Item extends SyncedItem>(
  key: string,
  list: readonly Item[],
): readonly Item[] {
  if (key in PLACES || list.every(({ order }) => order !== undefined)) return list;
  const placed = [...list];
  for (let start = 0; start < list.length; start++) {
    if (list[start]?.order !== undefined) continue;
    let end = start;
    while (end < list.length && list[end]?.order === undefined) end++;
    const steps = end - start + 1;
    const next = list[end]?.order;
    const previous = list[start - 1]?.order ?? (next ?? steps - 1) - steps;
    const step = ((next ?? previous + steps) - previous) / steps;
    for (let index = start; index < end; index++) {
      placed[index] = { ...(list[index] as Item), order: previous + step * (index - start + 1) };
    }
    start = end;
  }
  return placed;
}
