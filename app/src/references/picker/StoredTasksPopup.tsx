import { useMemo } from 'react';
import { useAsyncStickyState } from '../../hooks/useAsyncStickyState';
import { withArchivedReferenceTasks } from '../../records/reference/referenceTasks';
import type { Task } from '../../records/task/task';
import { ReferencePopup, type ReferencePopupProps } from './ReferencePopup';

/**
 * The popup with all stored tasks. They are read only while it is open, so that a closed picker costs
 * nothing.
 */
export function StoredTasksPopup(props: Omit<ReferencePopupProps, 'tasks' | 'archivedPartitions'>) {
  const [active] = useAsyncStickyState<readonly Task[]>(NONE, 'nefo-tasks');
  const [archived] = useAsyncStickyState<readonly Task[]>(NONE, 'nefo-archived-tasks');
  const [archivedPartitions] = useAsyncStickyState<object>(NONE, 'nefo-pasteboard-archived-tabs');
  const tasks = useMemo(() => withArchivedReferenceTasks(active, archived), [active, archived]);
  return <ReferencePopup {...props} tasks={tasks} archivedPartitions={archivedPartitions} />;
}

const NONE: never[] = [];
