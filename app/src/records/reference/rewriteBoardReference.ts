import { idEquals } from '../../utils/taskIdentity';
import type { BoardItem, BoardItemId } from '../card/boardItem';
import { asTaskList, type Task } from '../task/task';
import { replaceBoardLinkInText } from './referenceText';

/**
 * Makes a task's links to a card lead to another one, or replaces them by their labels. Returns the
 * same list if nothing changed, for example because the task was edited after the caller had read it.
 */
export function rewriteBoardReference(
  tasks: readonly Task[],
  task: Task,
  boardId: BoardItemId,
  item: BoardItem | null,
  now = new Date().toISOString(),
): readonly Task[] {
  const rewritten = tasks.map((record) => {
    if (idEquals(record.id, task.id)) {
      return record.text === task.text ? rewriteLinks(record, boardId, item, now) : record;
    }
    const subtasks = asTaskList(record.subtasks);
    const changed = rewriteBoardReference(subtasks, task, boardId, item, now);
    return changed === subtasks ? record : { ...record, subtasks: changed, updatedAt: now };
  });
  return rewritten.some((record, index) => record !== tasks[index]) ? rewritten : tasks;
}

function rewriteLinks(task: Task, boardId: BoardItemId, item: BoardItem | null, now: string): Task {
  const text = replaceBoardLinkInText(task.text, boardId, item);
  if (text === task.text) return task;
  const rewritten = { ...task, text, updatedAt: now };
  if (!task.boardItemIds) return rewritten;
  const others = task.boardItemIds.filter((id) => !idEquals(id, boardId));
  const isComplete = !item || others.some((id) => idEquals(id, item.id));
  return { ...rewritten, boardItemIds: isComplete ? others : [...others, String(item.id)] };
}
