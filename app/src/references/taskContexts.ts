import { createContext } from 'react';
import type { BoardBacklinkIndex, StoredState } from '../records/reference/boardBacklinks';
import type { ReferenceTask } from '../records/reference/referenceTasks';
import type { TaskId } from '../records/task/task';

/** The tasks to which links can lead: active, archived and cancelled ones. */
export const ReferenceTasksContext = createContext<readonly ReferenceTask[]>([]);

export const BoardBacklinkIndexContext = createContext<BoardBacklinkIndex>(new Map());

/** Null where tasks can't be ticked. */
export const TaskToggleContext = createContext<ToggleTask | null>(null);

/** Ticks a task, or the step that the path leads to. Returns whether that was stored. */
export type ToggleTask = (
  id: TaskId,
  path?: readonly TaskId[],
  storedState?: StoredState,
) => boolean;
