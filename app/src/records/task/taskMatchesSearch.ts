import { stripReferenceUrls } from '../reference/referenceText';
import { asTaskList, type Task } from './task';

/** Looks into the task and its direct sub-tasks, but not into the addresses of their references. */
export function taskMatchesSearch(task: Task, query = ''): boolean {
  const needle = query.toLowerCase();
  return (
    !needle.trim() ||
    [task, ...asTaskList(task.subtasks)].some(({ text }) =>
      stripReferenceUrls(String(text ?? ''))
        .toLowerCase()
        .includes(needle),
    )
  );
}
