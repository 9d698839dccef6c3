import { useEffectEvent, useLayoutEffect } from 'react';
import { useTaskListDrag } from '../drag/useTaskListDrag';

type Options = Parameters<typeof useTaskListDrag>[0];
export type Drags = ReturnType<typeof useTaskListDrag>;

type TaskListDragsProps = Options & { onChange: (drags: Drags) => void };

/** Nobody drags on the first screen, so this comes in a file of its own. */
export default function TaskListDrags({ onChange, ...options }: TaskListDragsProps) {
  const drags = useTaskListDrag(options);
  const { listProps: _, ...marks } = drags;
  const report = useEffectEvent(() => onChange(drags));
  // biome-ignore lint/correctness/useExhaustiveDependencies: only another look of the rows counts.
  useLayoutEffect(() => report(), Object.values(marks));
  return null;
}
