import { useEffectEvent, useLayoutEffect } from 'react';
import { useTaskListDrag } from '../drag/useTaskListDrag';
import { createMoveOperations } from './operations/createMoveOperations';

type Options = Omit<Parameters<typeof useTaskListDrag>[0], 'operations'>;
export type Drags = ReturnType<typeof useTaskListDrag>;

type TaskListDragsProps = Options & {
  lists: Parameters<typeof createMoveOperations>[0];
  onChange: (drags: Drags) => void;
};

/** Nobody drags on the first screen, so this comes in a file of its own. */
export default function TaskListDrags({ lists, onChange, ...options }: TaskListDragsProps) {
  const drags = useTaskListDrag({ ...options, operations: createMoveOperations(lists) });
  const { listProps: _, ...marks } = drags;
  const report = useEffectEvent(() => onChange(drags));
  // biome-ignore lint/correctness/useExhaustiveDependencies: only another look of the rows counts.
  useLayoutEffect(() => report(), Object.values(marks));
  return null;
}
