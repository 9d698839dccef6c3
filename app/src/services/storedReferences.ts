import { createContext } from 'react';
import type { BoardItem, BoardItemId } from '../records/card/boardItem';
import { countRecordsLinkingTo } from '../records/reference/referenceGraph';
import { rewriteBoardReference } from '../records/reference/rewriteBoardReference';
import { followStamps } from '../records/task/followStamps';
import type { Task, TaskListKey } from '../records/task/task';
import { parseShared } from '../storage/parsedText';
import { readText } from '../storage/storedText';
import { writeStorageList } from '../storage/writeStorageList';
import { BOARD_KEY } from '../utils/boardSync';

const TASK_LISTS: TaskListKey[] = ['nefo-tasks', 'nefo-archived-tasks', 'nefo-cancelled-tasks'];

/** Counts the stored tasks, sub-tasks and other cards that link to these cards. */
export function countBoardItemReferences(ids: readonly BoardItemId[]): number {
  // The links of each list are remembered until the list changes.
  const tasks = TASK_LISTS.map((key) => countRecordsLinkingTo(ids, readList<Task>(key), []));
  const cards = countRecordsLinkingTo(ids, [], readList<BoardItem>(BOARD_KEY));
  return tasks.reduce((sum, count) => sum + count, cards);
}

/**
 * Changes a task's links to a card: to another card, or to their plain labels. Returns whether a
 * stored task changed. Throws if a list could not be read or stored. Screens that hold the task
 * lists provide their own function.
 */
export const RenameReferenceContext = createContext(renameReferenceInTaskLists);

export function renameReferenceInTaskLists(
  task: Task,
  boardId: BoardItemId,
  item: BoardItem | null,
): boolean {
  return TASK_LISTS.some((key) => {
    const tasks = parseShared(key, readText(key) ?? '[]') as readonly Task[];
    const rewritten = rewriteBoardReference(tasks, task, boardId, item);
    if (rewritten === tasks) return false;
    writeStorageList(key, followStamps(tasks, rewritten));
    return true;
  });
}

/** A list that can't be read counts as empty. */
function readList<Item>(key: string): readonly Item[] {
  try {
    return parseShared(key, readText(key) ?? '[]') as readonly Item[];
  } catch {
    return [];
  }
}
