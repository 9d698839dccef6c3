import { useContext } from 'react';
import type { Task } from '../../records/task/task';
import { LinkedStepContext } from '../pieces/LinkedStepContext';
import { RelatedLinks } from '../related/RelatedLinks';
import { TaskTimeline } from '../timeline/TaskTimeline';

/** What a preview tells about its task, or about the one step of it that it was opened for. */
export function TaskDetails({ task }: { task: Task }) {
  const shown = useContext(LinkedStepContext) ?? task;
  return (
    <div className="mt-4 flex flex-col gap-4">
      <TaskTimeline item={shown} />
      <RelatedLinks task={shown} compact standalone />
    </div>
  );
}
