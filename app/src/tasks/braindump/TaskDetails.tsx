import { useContext } from 'react';
import type { Task } from '../../records/task/task';
import { LinkedStepContext } from '../pieces/LinkedStepContext';
import { RelatedLinks } from '../related/RelatedLinks';
import { TaskTimeline } from '../timeline/TaskTimeline';

/**
 * The timeline and the links below the task of a preview, or those of its step if the preview was
 * opened for a step.
 */
export function TaskDetails({ task }: { task: Task }) {
  const shown = useContext(LinkedStepContext) ?? task;
  return (
    <div className="mt-4 flex flex-col gap-4">
      <TaskTimeline item={shown} />
      <RelatedLinks task={shown} compact standalone />
    </div>
  );
}
