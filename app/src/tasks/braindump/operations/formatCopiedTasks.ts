/*
 * Turns each task into a line followed by one indented line per subtask, with an empty line
 * between tasks. Deeper levels are left out, and no tasks give an empty string.
 */
import type { Task } from '../../../records/task/task';
import { dateOnlyFromDate, parseStoredDate } from '../../../utils/dateUtils';

export type CopySettings = {
  /** `markdown`, or anything else for plain text. */
  copyFormat?: string;
  /** Puts the due day in front of each text. */
  copyDatePrefix?: boolean;
};

/** Formats tasks as text for other applications. */
export function formatCopiedTasks(
  tasks: readonly Task[],
  { copyFormat = 'markdown', copyDatePrefix = false }: CopySettings = {},
): string {
  const isMarkdown = copyFormat === 'markdown';
  const toDay = ({ dueDate }: Task) => {
    // '2026-03-05' becomes '26-03-05 '. Without a day or with the prefix off, nothing is put in
    // front.
    const day = copyDatePrefix && dateOnlyFromDate(parseStoredDate(dueDate));
    return day ? `${day.slice(2)} ` : '';
  };
  const toLine = (task: Task) => `${toDay(task)}${task.text}`;
  const toBox = (done: boolean | undefined) => `- [${done ? 'x' : ' '}] `;

  const formatSubtask = (subtask: Task) =>
    isMarkdown
      ? `  ${toBox(subtask.done)}${toLine(subtask)}`
      : `  ${toDay(subtask)}${subtask.done ? '[Done]' : '[Todo]'} ${subtask.text}`;
  // The box of a task is ticked unless it was cancelled. `done` counts only for subtasks.
  const formatTask = (task: Task) =>
    [
      isMarkdown ? `${toBox(!task.cancelledAt)}${toLine(task)}` : toLine(task),
      ...(task.subtasks ?? []).map(formatSubtask),
    ].join('\n');

  return tasks.map(formatTask).join('\n\n');
}
