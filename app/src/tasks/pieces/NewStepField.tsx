import type { Task } from '../../records/task/task';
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
  return (
    <SubtaskInput
      value={step}
      onChange={setStep}
      onSubmit={() => {
        if (onAdd(step)) setStep('');
      }}
      mentionKey={mentionKey}
    />
  );
}
