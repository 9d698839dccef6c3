import { useEffect, useEffectEvent, useRef, useSyncExternalStore } from 'react';
import { withoutCounting } from '../../hooks/useIsLatestUndo';
import { asTaskList, type Task } from '../../records/task/task';
import { createDrafts } from '../../storage/createDrafts';
import type { DraftKey } from '../../storage/drafts';
import { findTaskByReference, taskIdentityKeys } from '../../utils/taskIdentity';
import { findWrittenField } from '../../writing/stayInField';
import type { TaskLists } from '../taskLists';
import { findWrittenRow } from './findWrittenRow';

const { read, has, keep, subscribe } = createDrafts(
  (text) => text ?? '',
  (text) => text || null,
);

/** The text in the field for a new step of a task. It is kept while the task is closed. */
export function useNewStep(task: Task) {
  // Whoever has begun to write empties the field for words of his own. Those of a step come the next time.
  const isUsed = useRef(false);
  const key = () => findKey(task, isUsed.current ? [] : task.subtasks);
  const text = useSyncExternalStore(subscribe, () => read(key()));
  useEffect(() => {
    if (!isUsed.current) takeFromStep(task);
  }, [task]);
  const change = (text: string) => {
    isUsed.current = true;
    keep(key(), text);
  };
  return [text, change] as const;
}

/**
 * When a task goes to the archive or is deleted, here or in another window, the step that is half-written in its field
 * is stored with it: hardly anybody comes back there to finish it. While somebody is writing there, the field does that
 * as soon as it is left.
 */
export function useArchivedSteps(
  lists: Pick<TaskLists, 'tasks' | 'archivedTasks' | 'cancelledTasks'>,
  add: (task: Task, step: string) => boolean,
) {
  const { tasks, archivedTasks, cancelledTasks } = lists;
  const former = useRef(tasks);
  const follow = useEffectEvent(() => {
    const ids = new Set(tasks.map(({ id }) => String(id)));
    ids.add(findWrittenRow(findWrittenField())?.dataset.recordId ?? '');
    for (const task of former.current) {
      if (ids.has(String(task.id)) || !findKeys(task).length) continue;
      if (!findTaskByReference([...archivedTasks, ...cancelledTasks], task.id)) continue;
      storeNewSteps(task, (step) => add(task, step));
    }
    former.current = tasks;
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: it compares the tasks with the former ones.
  useEffect(() => follow(), [tasks]);
}

/** Stores what is half-written in the field of a task, and in those that its steps had as tasks of their own. */
export function storeNewSteps(task: Task, add: (step: string) => boolean) {
  for (const key of findKeys(task)) {
    const step = read(key);
    // The undo key still means that the task was put away.
    if (step.trim() && withoutCounting(() => add(step))) keep(key, '');
  }
}

/** Whether a step is half-written, for a row that shows its field only then. */
export const useHasNewStep = (task: Task) =>
  useSyncExternalStore(subscribe, () => readNewStep(task) !== '');

export const readNewStep = (task: Task): string => read(findKey(task));

/** A text that one of the steps has brought along, as a former task, must not go when that step is deleted. */
function takeFromStep(task: Task) {
  const key = findKey(task);
  const [own] = toKeys(task);
  if (!own || toKeys(task).includes(key)) return;
  keep(own, read(key));
  keep(key, '');
}

const toKeys = (task: Task) =>
  taskIdentityKeys(task).map((id): DraftKey => `nefo-new-step-draft:${id}`);

const findKeys = (task: Task) => [task, ...asTaskList(task.subtasks)].flatMap(toKeys).filter(has);

/**
 * Finds the key under which the text is kept. The task may have had another id then, or one of its
 * steps may have been a task of its own.
 */
function findKey(task: Task, steps = task.subtasks): DraftKey {
  const keys = [task, ...asTaskList(steps)].flatMap(toKeys);
  return keys.find(read) ?? keys[0] ?? 'nefo-new-step-draft:';
}
