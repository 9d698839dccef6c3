import { useSyncExternalStore } from 'react';
import type { TaskId } from '../../records/task/task';
import { readDraft, storeDraft } from '../../storage/drafts';

/** The step that is being added to a task. It waits there, whatever else is opened or closed. */
export function useNewStep(taskId: TaskId) {
  const text = useSyncExternalStore(subscribe, () => readNewStep(taskId));
  return [text, (text: string) => keepNewStep(taskId, text)] as const;
}

export function readNewStep(taskId: TaskId): string {
  const key = keyOf(taskId);
  const text = steps.get(key) ?? readDraft(key) ?? '';
  steps.set(key, text);
  return text;
}

const steps = new Map<string, string>();
const listeners = new Set<() => void>();

const keyOf = (taskId: TaskId) => `nefo-new-step-draft:${taskId}`;

function keepNewStep(taskId: TaskId, text: string) {
  const key = keyOf(taskId);
  steps.set(key, text);
  storeDraft(key, text || null);
  for (const listener of listeners) listener();
}

function subscribe(listener: () => void) {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}
