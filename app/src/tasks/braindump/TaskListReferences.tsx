import { type ReactNode, useCallback } from 'react';
import type { BoardItem, BoardItemId } from '../../records/card/boardItem';
import { joinReferenceTasks } from '../../records/reference/referenceTasks';
import { rewriteBoardReference } from '../../records/reference/rewriteBoardReference';
import type { Task } from '../../records/task/task';
import { BoardItemsContext } from '../../references/BoardItemsContext';
import {
  ReferenceTasksContext,
  TaskToggleContext,
  type ToggleTask,
} from '../../references/taskContexts';
import { RenameReferenceContext } from '../../services/storedReferences';
import type { TaskLists } from '../taskLists';

type TaskListReferencesProps = {
  lists: TaskLists;
  items: readonly BoardItem[];
  toggleTask: ToggleTask;
  children: ReactNode;
};

/** Lets the texts inside show, tick and repair what they point at. */
export function TaskListReferences({
  lists,
  items,
  toggleTask,
  children,
}: TaskListReferencesProps) {
  const { tasks, archivedTasks, cancelledTasks } = lists;
  const { setTasks, setArchivedTasks, setCancelledTasks } = lists;

  const rename = useCallback(
    (task: Task, boardId: BoardItemId, item: BoardItem | null) => {
      for (const setList of [setTasks, setArchivedTasks, setCancelledTasks]) {
        let isFound = false;
        const isSaved = setList((stored) => {
          const rewritten = rewriteBoardReference(stored, task, boardId, item);
          isFound = rewritten !== stored;
          return rewritten;
        });
        if (isFound) return isSaved;
      }
      return false;
    },
    [setTasks, setArchivedTasks, setCancelledTasks],
  );

  return (
    <RenameReferenceContext value={rename}>
      <TaskToggleContext value={toggleTask}>
        <ReferenceTasksContext value={joinReferenceTasks(tasks, archivedTasks, cancelledTasks)}>
          <BoardItemsContext value={items}>{children}</BoardItemsContext>
        </ReferenceTasksContext>
      </TaskToggleContext>
    </RenameReferenceContext>
  );
}
