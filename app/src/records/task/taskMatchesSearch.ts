import { perObject } from '../perObject';
import { stripReferenceUrls } from '../reference/referenceText';
import { asTaskList, type Task } from './task';

/** Searches the texts of the task and of its direct sub-tasks, but not the addresses of their links. */
export function taskMatchesSearch(task: Task, query = ''): boolean {
  const needle = query.toLowerCase();
  return !needle.trim() || readTexts(task).some((text) => text.includes(needle));
}

const readTexts = perObject((task: Task) =>
  [task, ...asTaskList(task.subtasks)].map(({ text }) =>
    stripReferenceUrls(String(text ?? '')).toLowerCase(),
  ),
);
