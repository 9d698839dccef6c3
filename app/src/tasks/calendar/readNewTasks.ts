import type { CapturedTask } from '../../../supabase/functions/_shared/brainDumpInput';
import { parseBrainDumpText, parseTaskLine } from '../../records/task/captureParser';
import { formatDateForInput } from '../../utils/dateUtils';

/** Reads tasks that were typed for a day. Several lines are an outline, as in the task list. */
export function readNewTasks(typed: string, day: string): CapturedTask[] {
  const outline = parseBrainDumpText(typed, readLine);
  const isOutline = outline.length > 1 || outline.some(({ subtasks }) => subtasks.length > 0);
  const { text, date } = readLine(typed);
  // The date of a single task may have a line of its own.
  const tasks = isOutline || !text ? outline : [{ text, dueDate: date, subtasks: [] }];
  return tasks.map((task) => ({ ...task, dueDate: task.dueDate ?? day }));

  function readLine(line: string) {
    const { text, date } = parseTaskLine(line);
    // A time without a day is meant for this one.
    return { text, date: date && parseTaskLine(`${formatDateForInput(day)} ${line}`).date };
  }
}
