import type { Task } from '../../records/task/task';
import { formatDateForInput } from '../../utils/dateUtils';

/** The date stands behind the text, so that both are edited on one line. */
export function getEditText({ text, dueDate }: Task): string {
  const date = formatDateForInput(dueDate);
  return date ? `${text} ${date}` : text;
}
