import { type RefObject, useEffect, useEffectEvent, useState } from 'react';
import type { Task } from '../records/task/task';
import { idEquals } from '../utils/taskIdentity';
import { findWrittenRow } from './pieces/findWrittenRow';

/**
 * The tasks for a module to show. If another window takes away the one in which the user is writing, it stays here until
 * the caret leaves it, or else the rest of the sentence would become a new task. Its text is stored wherever it is then.
 *
 * `others` are tasks that the module shows as well.
 */
export function useKeptTask(
  module: RefObject<Element | null>,
  stored: readonly Task[],
  others: readonly Task[] = [],
): readonly Task[] {
  const [shown, show] = useState({ stored, tasks: stored });
  const update = () => show({ stored, tasks: keepWritten(shown.tasks) });
  if (shown.stored !== stored) update();

  const isKept = shown.tasks !== stored;
  // The caret may also go on to another field of the task.
  const followCaret = useEffectEvent(() => setTimeout(update));
  useEffect(() => {
    if (!isKept) return;
    const types = ['focusin', 'focusout'];
    for (const type of types) window.addEventListener(type, followCaret);
    return () => {
      for (const type of types) window.removeEventListener(type, followCaret);
    };
  }, [isKept]);

  return shown.tasks;

  function keepWritten(before: readonly Task[]): readonly Task[] {
    const row = findWrittenRow();
    if (!row || !module.current?.contains(row)) return stored;
    const isWritten = ({ id }: Task) => idEquals(id, row.dataset.recordId);
    const place = before.findIndex(isWritten);
    const task = before[place];
    const isGone = task && !stored.some(isWritten) && !others.some(isWritten);
    return isGone ? stored.toSpliced(place, 0, task) : stored;
  }
}
