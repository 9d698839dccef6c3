import type { BoardItem } from '../../records/card/boardItem';
import { normalizeTabList } from '../../records/card/boardTabs';
import { noteRestored, readEdits, withEditTimes } from '../../records/editTimes';
import { readStored } from '../../records/read/readStored';
import type { Task } from '../../records/task/task';
import type { ImportMode } from '../../storage/backup';
import { findKeysMergedAs, type SyncedStorageKey } from '../../storage/syncKeys';
import { DELETED_IDS_KEY } from '../../storage/tombstones';
import {
  BOARD_KEY,
  BOARD_RECOVERY_KEY,
  type StoredTabList,
  stampBoardItem,
  stampPartitionList,
} from '../../utils/boardSync';
import { isRecord } from '../../utils/isRecord';
import { stampAfter } from '../../utils/stampAfter';
import { toTime } from '../../utils/toTime';
import type { SyncedValues } from '../merge/buildMergePlan';
import { isSameValue } from '../merge/canonicalJson';
import type { SyncedItem } from '../merge/mergeSyncedItems';
import { ITEM_MERGED_SYNC_KEYS } from '../merge/syncKeyLists';
import { TASK_LIST_SYNC_KEYS } from '../merge/taskListKeys';

/**
 * Returns a function that dates the records that a backup brings back as if they were changed now. If the backup
 * replaces the data of this device, these are all records that differ. If it is merged, they are those that are
 * missing here.
 */
export function createRestorer(here: SyncedValues, mode: ImportMode, now: number) {
  const marks = Object(here[DELETED_IDS_KEY]);
  const tasks = collectItems(TASK_LIST_SYNC_KEYS.flatMap((key) => toItems(here[key])));
  const deletedCards = collectItems(toItems(here[BOARD_RECOVERY_KEY]));

  return (key: SyncedStorageKey, value: unknown): unknown => {
    if (TAB_LIST_KEYS.includes(key)) return restoreTabs(here[key], value);
    if (key === 'nefo-cycle') return restoreCycle(here[key], value);
    const isOfRecords = ITEM_MERGED_SYNC_KEYS.some((one) => one === key);
    if (!isOfRecords || key === BOARD_RECOVERY_KEY || !Array.isArray(value)) return value;
    const listed = collectItems(toItems(here[key]));
    // A task is not missing if it was archived or cancelled since, or became a step.
    const known = TASK_LIST_SYNC_KEYS.some((one) => one === key) ? tasks : listed;
    return value.map((record: unknown) => {
      if (!isRecord(record) || record.id === undefined) return record;
      const [item = record as SyncedItem] = readStored<readonly SyncedItem[]>(key, [record], []);
      const id = String(item.id);
      const copies = known.get(id) ?? [];
      const isKept =
        mode === 'merge'
          ? copies.length > 0
          : listed.get(id)?.some((copy) => isSameValue(copy, record));
      if (isKept) return mode === 'merge' && known === tasks ? joinSteps(item, copies) : record;
      const deletedAt = toTime(Object(marks[key])[id]);
      if (key !== BOARD_KEY) {
        // Steps of the backup may stand elsewhere by now, and were changed there.
        const ids = [...collectItems([item]).keys()];
        const others = ids.flatMap((id) => known.get(id) ?? []);
        const updatedAt = stampLast([...others, item], deletedAt, now);
        return known === tasks ? stampTask(item, updatedAt) : stampItem(item, updatedAt);
      }
      const [former = deletedCards.get(id)?.[0]] = copies;
      return stampCard(
        item as BoardItem,
        former as BoardItem | undefined,
        !copies.length,
        deletedAt,
      );
    });
  };

  function restoreTabs(ours: unknown, theirs: unknown): unknown {
    const [known, given] = [normalizeTabList(ours), normalizeTabList(theirs)];
    const names = mode === 'merge' ? [...new Set([...known, ...given])] : given;
    if (ours === undefined || isSameValue(known, names)) return ours ?? theirs;
    return stampPartitionList(ours as StoredTabList, names, now);
  }

  function restoreCycle(ours: unknown, theirs: unknown): unknown {
    const isKept = mode === 'merge' || isSameValue(ours, theirs);
    return isKept
      ? theirs
      : stampItem(Object(theirs), stampLast([ours, theirs].map(Object), 0, now));
  }

  /** Without an account, nobody notes which steps were deleted, so a merge keeps those that only one side has. */
  function joinSteps(task: SyncedItem, copies: readonly SyncedItem[]): SyncedItem {
    const theirs = toItems(task.subtasks);
    const ids = new Set(theirs.map(({ id }) => id));
    const isShort = copies.some(({ subtasks }) => toItems(subtasks).some(({ id }) => !ids.has(id)));
    const isLong = theirs.some(({ id }) => !tasks.has(String(id)));
    if (!isShort && !isLong) return task;
    const updatedAt = stampLast([...copies, task], 0, now);
    const subtasks = theirs.map((step) =>
      tasks.has(String(step.id)) ? step : stampTask(step, updatedAt),
    );
    const { rest, fields } = readEdits(task);
    return withEditTimes({ ...task, subtasks }, rest, fields, 0);
  }

  /** Dates the task and its steps, since a merge compares each of them by itself. */
  function stampTask(task: SyncedItem, updatedAt: string): SyncedItem {
    const left = (tasks.get(String(task.id)) ?? []).flatMap((copy) => [...readEdits(copy).fields]);
    // A step that was only moved may return to this task, as the backup may lack its new place.
    const deleted = left.filter(([name]) => !tasks.has(name.replace('subtasks ', '')));
    const stamped = noteRestored(task, stampItem(task, updatedAt), deleted);
    if (!Array.isArray(task.subtasks)) return stamped;
    const stampStep = (step: SyncedItem) =>
      // In a merge, the step may still stand here: as a task, or as a step of another one.
      mode === 'merge' && tasks.has(String(step.id)) ? step : stampTask(step, updatedAt);
    return { ...stamped, subtasks: task.subtasks.map(stampStep) };
  }

  /** Dates the record and its place. */
  function stampItem(item: SyncedItem, updatedAt: string): SyncedItem {
    return { ...item, updatedAt, ...(item.orderUpdatedAt && { orderUpdatedAt: updatedAt }) };
  }

  /** If other devices know the card as deleted, they accept it only with the stamp of a restored card. */
  function stampCard(
    card: BoardItem,
    former: BoardItem | undefined,
    isBack: boolean,
    deletedAt: number,
  ): BoardItem {
    const changed = { ...card, updatedAt: new Date(now).toISOString() };
    const stamped = stampBoardItem(former, changed, now);
    const restoredAt = Math.max(now, deletedAt + 1);
    return isBack ? stampBoardItem(stamped, stamped, restoredAt, { restore: true }) : stamped;
  }
}

const TAB_LIST_KEYS = findKeysMergedAs('tabs');

const toItems = (list: unknown): readonly SyncedItem[] =>
  Array.isArray(list) ? list.filter(isRecord) : [];

/** Finds all records and their steps by id. A restored task is found by its former ids as well. */
function collectItems(items: readonly SyncedItem[], found = new Map<string, SyncedItem[]>()) {
  for (const item of items) {
    const { id, previousTaskIds, cancelledAt } = item as Task;
    const formerIds = !cancelledAt && Array.isArray(previousTaskIds) ? previousTaskIds : [];
    for (const name of [String(id), ...formerIds])
      found.set(name, [...(found.get(name) ?? []), item]);
    collectItems(toItems(item.subtasks), found);
  }
  return found;
}

/** A time later than every known change of these records and than their deletion. */
function stampLast(items: readonly SyncedItem[], deletedAt: number, now: number): string {
  const times = [...collectItems(items).values()]
    .flat()
    .flatMap(({ updatedAt, orderUpdatedAt }) => [toTime(updatedAt), toTime(orderUpdatedAt)]);
  return stampAfter(Math.max(deletedAt, ...times), new Date(now).toISOString());
}
