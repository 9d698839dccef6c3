import { dateOnlyFromDate, parseDateFromText } from '../../utils/dateUtils';
import { parseTaskLine } from './captureParser';
import type { Task } from './task';

/**
 * In its editor a task's date stands behind its text: without the date in there, the task has none
 * any more. Words are never lost to an edit that leaves only the date.
 */
export function applyEditedText(task: Task, edited: string): Task {
  // Line by line, because the parser makes one line of a text that has a date.
  const text = edited.replace(/\S.*/g, (line) => parseTaskLine(line).text).trim();
  return { ...task, text: text || task.text, dueDate: parseTaskLine(edited).date };
}

/** An empty field takes the date away, and what is no date changes nothing. */
export function applyEditedDueDate(task: Task, edited: string): Task {
  if (!edited.trim()) return { ...task, dueDate: null };
  const date = parseDateFromText(edited);
  if (!date) return task;
  return { ...task, dueDate: date.isDateOnly ? dateOnlyFromDate(date) : date.toISOString() };
}
