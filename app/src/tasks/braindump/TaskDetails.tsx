import type { Task } from '../../records/task/task';
import { findTaskInTreeByReference } from '../../utils/taskIdentity';
import { RelatedLinks } from '../related/RelatedLinks';
import { TaskTimeline } from '../timeline/TaskTimeline';

type TaskDetailsProps = { task: Task; previewId: string };

/** What a preview tells about its task, or about the one step of it that it was opened for. */
export function TaskDetails({ task, previewId }: TaskDetailsProps) {
  const shown = findTaskInTreeByReference([task], previewId) ?? task;
  return (
    <div className="mt-4 flex flex-col gap-4">
      <TaskTimeline item={shown} />
      <RelatedLinks task={shown} compact standalone />
    </div>
  );
}
