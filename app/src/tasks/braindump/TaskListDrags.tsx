import { useEffectEvent, useLayoutEffect } from 'react';
import { useTaskListDrag } from '../drag/useTaskListDrag';
import { createMoveOperations } from './operations/createMoveOperations';

type Options = Omit<Parameters<typeof useTaskListDrag>[0], 'operations'>;
export type Drags = ReturnType<typeof useTaskListDrag>;

type TaskListDragsProps = Options & {
  lists: Parameters<typeof createMoveOperations>[0];
  onChange: (drags: Drags) => void;
};

/**
 * Handles the drags of the task list and reports their state to it. The first screen does not need
 * them, so they stand in a file of their own, which loads later.
 */
export default function TaskListDrags({ lists, onChange, ...options }: TaskListDragsProps) {
  const drags = useTaskListDrag({ ...options, operations: createMoveOperations(lists) });
  const { listProps: _, ...marks } = drags;
  const report = useEffectEvent(() => onChange(drags));
  // biome-ignore lint/correctness/useExhaustiveDependencies: the list renders again only when the marks on its rows change.
  useLayoutEffect(() => report(), Object.values(marks));
  return null;
}
