import { perObject } from '../perObject';
import { stripReferenceUrls } from '../reference/referenceText';
import { asTaskList, type Task } from './task';

/** Looks into the task and its direct sub-tasks, but not into the addresses of their references. */
export function taskMatchesSearch(task: Task, query = ''): boolean {
  const needle = query.toLowerCase();
  return !needle.trim() || readTexts(task).some((text) => text.includes(needle));
}

const readTexts = perObject((task: Task) =>
  [task, ...asTaskList(task.subtasks)].map(({ text }) =>
    stripReferenceUrls(String(text ?? '')).toLowerCase(),
  ),
);
