/*
 * Reads the active, archived and cancelled lists, each paired with its own toggle, and shares them
 * through three contexts: the joined tasks, an index of links to boards, and one toggle for all
 * lists. The contexts show the lists that useListsAtRest returns, while the toggles work on the
 * stored ones.
 */
import { type ReactNode, useCallback, useMemo, useState } from 'react';
import { createBoardBacklinkIndexer } from '../records/reference/boardBacklinks';
import { joinReferenceTasks } from '../records/reference/referenceTasks';
import type { TaskListKey } from '../records/task/task';
import {
  BoardBacklinkIndexContext,
  ReferenceTasksContext,
  TaskToggleContext,
  type ToggleTask,
} from '../references/taskContexts';
import type { SoundName } from '../services/sounds';
import { useListsAtRest } from './useListsAtRest';
import { useTaskList } from './useTaskList';
import { useToggleTask } from './useToggleTask';

type TaskDataProviderProps = { playSound: (name: SoundName) => void; children: ReactNode };

/**
 * Gives the stored tasks to a screen that holds none itself, so that the links in its texts can
 * show, find and tick tasks.
 */
export function TaskDataProvider({ playSound, children }: TaskDataProviderProps) {
  const [storedActive, toggleActive] = useStoredTasks('nefo-tasks', playSound);
  const [storedArchived, toggleArchived] = useStoredTasks('nefo-archived-tasks', playSound);
  const [storedCancelled, toggleCancelled] = useStoredTasks('nefo-cancelled-tasks', playSound);
  const [[active, archived, cancelled]] = useListsAtRest(
    storedActive,
    storedArchived,
    storedCancelled,
  );

  // React calls the creator once and keeps the indexer it returns, so one indexer serves this
  // provider for as long as it is mounted.
  const [indexBacklinks] = useState(createBoardBacklinkIndexer);
  const backlinks = useMemo(
    () => indexBacklinks(active, archived, cancelled),
    [indexBacklinks, active, archived, cancelled],
  );

  // Keeps its identity while the three toggles keep theirs, which spares its consumers a render. A
  // call with just an id, such as toggle(3), has a null state and an empty path, and goes to the
  // active list.
  const toggle: ToggleTask = useCallback(
    (id, path = [], storedState = null) => {
      // An archived or cancelled task cannot be ticked, only its steps.
      if (storedState && !path.length) return false;
      if (storedState === 'cancelled') return toggleCancelled(id, path);
      return storedState ? toggleArchived(id, path) : toggleActive(id, path);
    },
    [toggleActive, toggleArchived, toggleCancelled],
  );

  return (
    <ReferenceTasksContext value={joinReferenceTasks(active, archived, cancelled)}>
      <BoardBacklinkIndexContext value={backlinks}>
        <TaskToggleContext value={toggle}>{children}</TaskToggleContext>
      </BoardBacklinkIndexContext>
    </ReferenceTasksContext>
  );
}

/**
 * Takes the list and its update function from the same key, so a tick is written back to the list
 * it was read from.
 */
function useStoredTasks(key: TaskListKey, playSound: TaskDataProviderProps['playSound']) {
  const [tasks, update] = useTaskList(key);
  return [tasks, useToggleTask(tasks, update, playSound)] as const;
}
