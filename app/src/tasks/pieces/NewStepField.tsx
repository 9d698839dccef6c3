import type { Task, TaskListKey } from '../../records/task/task';
import { findTaskInTreeByReference } from '../../utils/taskIdentity';
import { readTaskList } from '../readTaskList';
import { useNewStep } from './newSteps';
import { SubtaskInput, type SubtaskInputProps } from './SubtaskInput';

type NewStepFieldProps = Pick<SubtaskInputProps, 'mentionKey' | 'autoFocus'> & {
  task: Task;
  /** Returns whether the step was stored. If not, the field keeps its text. */
  onAdd: (text: string) => boolean;
};

/** The field for another step of a task. */
export function NewStepField({ task, onAdd, ...props }: NewStepFieldProps) {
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
      {...props}
    />
  );
}

const isStored = ({ id }: Task) =>
  LISTS.some((key) => findTaskInTreeByReference(readTaskList(key), id));

const LISTS: TaskListKey[] = ['nefo-tasks', 'nefo-archived-tasks', 'nefo-cancelled-tasks'];
