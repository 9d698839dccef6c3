import { use } from 'react';
import { cardsById } from '../records/card/boardItem';
import { getBoardItemTitle } from '../records/card/boardItemTitle';
import { getTaskLabel } from '../records/reference/getTaskLabel';
import { getTaskReferenceTitle } from '../records/reference/getTaskReferenceTitle';
import { hasLink } from '../records/reference/referenceText';
import type { Task } from '../records/task/task';
import { BoardItemsContext } from './BoardItemsContext';
import { ReferenceTasksContext } from './taskContexts';

/**
 * The text of a task without its links' marks, each link by the present title of its card or task. Only
 * texts with links are read again when cards or tasks change.
 */
export function useTaskName(task: Pick<Task, 'text'> | undefined): string {
  if (!hasLink(task?.text)) return task ? getTaskLabel(task) : '';
  const cards = cardsById(use(BoardItemsContext));
  const tasks = use(ReferenceTasksContext);
  return getTaskLabel(task, ({ kind, id, label }) =>
    kind === 'task'
      ? getTaskReferenceTitle(tasks, id, label, 'en').title
      : getBoardItemTitle(cards.get(id), label),
  );
}
