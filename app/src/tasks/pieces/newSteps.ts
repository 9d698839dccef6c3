import { useSyncExternalStore } from 'react';
import { asTaskList, type Task } from '../../records/task/task';
import { readDraft, storeDraft } from '../../storage/drafts';
import { readText } from '../../storage/storedText';
import { taskIdentityKeys } from '../../utils/taskIdentity';

/** The step that is being added to a task. It waits there, whatever else is opened or closed. */
export function useNewStep(task: Task) {
  const text = useSyncExternalStore(subscribe, () => readNewStep(task));
  return [text, (text: string) => keep(findKey(task), text)] as const;
}

export const readNewStep = (task: Task): string => read(findKey(task));

const steps = new Map<string, string>();
const listeners = new Set<() => void>();

const toKeys = (task: Task) => taskIdentityKeys(task).map((id) => `nefo-new-step-draft:${id}`);

/** The task may have come back under a new id since, or have become a step of another one. */
function findKey(task: Task): string {
  const keys = toKeys(task);
  const ofSteps = () => asTaskList(task.subtasks).flatMap(toKeys);
  const isWritten = (key: string) => steps.get(key) ?? readText(key, 'session');
  return keys.find(read) ?? ofSteps().find(isWritten) ?? keys[0] ?? '';
}

function read(key: string): string {
  const text = steps.get(key) ?? readDraft(key) ?? '';
  steps.set(key, text);
  return text;
}

function keep(key: string, text: string) {
  steps.set(key, text);
  storeDraft(key, text || null);
  for (const listener of listeners) listener();
}

function subscribe(listener: () => void) {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}
