import { asTaskList, type Task } from '../../records/task/task';
import { TaskTextWithReferences } from './TaskTextWithReferences';

/** What a closed note says: its text, and how many of its steps are done. */
export function TaskCardSummary({ task }: { task: Task }) {
  const steps = asTaskList(task.subtasks);
  return (
    <>
      <span
        className={`ph-no-capture analytics-task-item whitespace-pre-wrap break-words ${task.done === true ? 'line-through' : ''}`}
      >
        <TaskTextWithReferences text={task.text} task={task} />
      </span>
      {steps.length > 0 && task.done !== true && (
        <span className="ms-2 text-hint tabular-nums opacity-85">
          {steps.filter(({ done }) => done === true).length}/{steps.length}
        </span>
      )}
    </>
  );
}
