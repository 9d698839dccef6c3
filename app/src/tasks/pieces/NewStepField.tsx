import type { Task, TaskListKey } from '../../records/task/task';
import { findTaskInTreeByReference } from '../../utils/taskIdentity';
import { readTaskList } from '../readTaskList';
import { useNewStep } from './newSteps';
import { SubtaskInput } from './SubtaskInput';

type NewStepFieldProps = {
  task: Task;
  /** Returns whether the step was stored. If not, the field keeps its text. */
  onAdd: (text: string) => boolean;
  /** Names the field for the reference picker. */
  mentionKey?: string;
};

/** The field for another step of a task. */
export function NewStepField({ task, onAdd, mentionKey }: NewStepFieldProps) {
  const [step, setStep] = useNewStep(task);
  const add = () => {
    // An empty step must not bring back a task that another window has deleted for good.
    if (step.trim() && onAdd(step)) setStep('');
  };
  return (
    <SubtaskInput
      value={step}
      onChange={setStep}
      onSubmit={add}
      onBlur={() => {
        // Half-written words wait in this field, but not for a task that another window has deleted for good.
        if (step && !isStored(task)) add();
      }}
      mentionKey={mentionKey}
    />
  );
}

const isStored = ({ id }: Task) =>
  LISTS.some((key) => findTaskInTreeByReference(readTaskList(key), id));

const LISTS: TaskListKey[] = ['nefo-tasks', 'nefo-archived-tasks', 'nefo-cancelled-tasks'];
