import { flattenTasks, taskIdentityKeys } from '../../utils/taskIdentity';
import { perObject } from '../perObject';
import type { Task, TaskId } from '../task/task';
import {
  getCandidateSubtitle,
  markDuplicateCandidates,
  type ReferenceCandidate,
} from './referenceCandidates';
import { toReferenceCandidate } from './toReferenceCandidate';

/** What a link to a task or sub-task shows: its title of today, and what tells it from look-alikes. */
export function getTaskReferenceTitle(
  tasks: readonly Task[],
  id: TaskId,
  fallbackTitle: string,
  language: string,
): { title: string; detail: string } {
  const task = tasksByReference(tasks).get(String(id));
  if (!task) return { title: fallbackTitle, detail: '' };
  const lookAlikes = tasksByTitle(tasks).get(getTitleKey(task)) ?? [];
  const candidate = toCandidates(lookAlikes).get(task);
  return {
    title: candidate?.title || fallbackTitle,
    detail: candidate ? getCandidateSubtitle(candidate, language) : '',
  };
}

/** An id of today wins over a former one. */
const tasksByReference = perObject((tasks: readonly Task[]) => {
  const index = new Map<string, Task>();
  const add = (id: TaskId, task: Task) => {
    const key = String(id);
    if (!index.has(key)) index.set(key, task);
  };
  const all = flattenTasks(tasks);
  for (const task of all) add(task.id, task);
  for (const task of all) for (const id of taskIdentityKeys(task)) add(id, task);
  return index;
});

/** Long lists change often, so only the tasks of a title that is shown are read in full. */
const tasksByTitle = perObject((tasks: readonly Task[]) => {
  const index = new Map<string, Task[]>();
  for (const task of flattenTasks(tasks)) {
    const title = getTitleKey(task);
    const sameTitle = index.get(title);
    if (sameTitle) sameTitle.push(task);
    else index.set(title, [task]);
  }
  return index;
});

const toCandidates = perObject((tasks: readonly Task[]) => {
  const candidates = tasks.map((source) => toReferenceCandidate({ kind: 'task', source }));
  const marked = markDuplicateCandidates<ReferenceCandidate>(candidates);
  return new Map(marked.map((candidate, index) => [tasks[index], candidate]));
});

function getTitleKey({ text }: Task): string {
  return String(text ?? '')
    .trim()
    .toLowerCase();
}
