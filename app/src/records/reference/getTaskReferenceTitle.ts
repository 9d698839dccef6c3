import { flattenTasks, idEquals, taskIdentityKeys } from '../../utils/taskIdentity';
import { perObject } from '../perObject';
import type { Task, TaskId } from '../task/task';
import { getTaskLabel } from './getTaskLabel';
import {
  getCandidateDetailLabel,
  markDuplicateCandidates,
  type ReferenceCandidate,
} from './referenceCandidates';
import { getJoinedLists, joinLists } from './referenceTasks';
import { toReferenceCandidate } from './toReferenceCandidate';

/** What a link to a task or step shows: its present title, and a detail if others have the same title. */
export function getTaskReferenceTitle(
  tasks: readonly Task[],
  id: TaskId,
  fallbackTitle: string,
  language: string,
): { title: string; detail: string } {
  const indexes = getJoinedLists(tasks).map(indexTasks);
  const found = indexes.flatMap(({ byReference }) => byReference.get(String(id)) ?? []);
  const task = found.find((task) => idEquals(task.id, id)) ?? found[0];
  if (!task) return { title: fallbackTitle, detail: '' };
  const alike = indexes.flatMap(({ byTitle }): (readonly Task[])[] => {
    const tasks = byTitle.get(getTitleKey(task));
    return tasks ? [tasks] : [];
  });
  const candidate = toCandidates(alike.reduce(joinLists)).get(task);
  return {
    title: candidate?.title || fallbackTitle,
    detail: candidate ? getCandidateDetailLabel(candidate, language) : '',
  };
}

/**
 * An index of the tasks by id and title. Lists are long and change often, so only tasks whose links are
 * shown are read completely.
 */
const indexTasks = perObject((tasks: readonly Task[]) => {
  const byReference = new Map<string, Task>();
  const byTitle = new Map<string, Task[]>();
  for (const { task, title, ids } of tasks.flatMap(readTree)) {
    const sameTitle = byTitle.get(title);
    if (sameTitle) sameTitle.push(task);
    else byTitle.set(title, [task]);
    for (const id of ids) {
      // A present id counts before a former one, and the first task before others.
      const known = byReference.get(id);
      if (!known || (idEquals(task.id, id) && !idEquals(known.id, id))) byReference.set(id, task);
    }
  }
  return { byReference, byTitle };
});

/** Remembered for each task, since a change replaces only one task of thousands. */
const readTree = perObject((root: Task) =>
  flattenTasks([root]).map((task) => ({
    task,
    title: getTitleKey(task),
    ids: taskIdentityKeys(task),
  })),
);

const toCandidates = perObject((tasks: readonly Task[]) => {
  const candidates = tasks.map((source) => toReferenceCandidate('task', source));
  const marked = markDuplicateCandidates<ReferenceCandidate>(candidates);
  return new Map(marked.map((candidate, index) => [tasks[index], candidate]));
});

function getTitleKey(task: Task): string {
  return getTaskLabel(task).trim().toLowerCase();
}
