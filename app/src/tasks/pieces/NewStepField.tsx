import { useRef } from 'react';
import { usePageLeave } from '../../hooks/usePageLeave';
import type { Task, TaskListKey } from '../../records/task/task';
import { findTaskInTreeByReference } from '../../utils/taskIdentity';
import { findWrittenField } from '../../writing/stayInField';
import { readTaskList } from '../readTaskList';
import { storeNewSteps, useNewStep } from './newSteps';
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
  const isWritten = useRef(false);
  const leave = () => {
    if (isWritten.current && !isWaitingPlace(task)) storeNewSteps(task, onAdd);
    isWritten.current = false;
  };
  // A field that is removed does not say that it lost the focus.
  usePageLeave(leave);
  return (
    <SubtaskInput
      value={step}
      onChange={setStep}
      onSubmit={add}
      onFocus={() => {
        isWritten.current = true;
      }}
      onBlur={({ target }) => {
        // After a press on a control, the sentence goes on.
        if (findWrittenField() !== target) leave();
      }}
      {...props}
    />
  );
}

/**
 * Half-written words wait in this field, but not if another window has put the task away or deleted it meanwhile:
 * nobody would find them there.
 */
function isWaitingPlace({ id, archivedAt, cancelledAt }: Task): boolean {
  const lists = archivedAt || cancelledAt ? LISTS : LISTS.slice(0, 1);
  return lists.some((key) => findTaskInTreeByReference(readTaskList(key), id));
}

const LISTS: TaskListKey[] = ['nefo-tasks', 'nefo-archived-tasks', 'nefo-cancelled-tasks'];
