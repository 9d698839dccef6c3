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

/** How many stored tasks, sub-tasks and other cards would lose their target with these cards. */
export function countBoardItemReferences(ids: readonly BoardItemId[]): number {
  // What each list points at is remembered for as long as the list is the same.
  const tasks = TASK_LISTS.map((key) => countRecordsLinkingTo(ids, readList<Task>(key), []));
  const cards = countRecordsLinkingTo(ids, [], readList<BoardItem>(BOARD_KEY));
  return tasks.reduce((sum, count) => sum + count, cards);
}

/**
 * Leads a task's links to a card to another one, or leaves only their labels, and answers whether a
 * stored task changed. Throws when a list could not be read or stored. A screen that holds the task
 * lists itself brings its own way to write them.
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

/** A text that is no JSON counts as an empty list. */
function readList<Item>(key: string): readonly Item[] {
  try {
    return parseShared(key, readText(key) ?? '[]') as readonly Item[];
  } catch {
    return [];
  }
}
