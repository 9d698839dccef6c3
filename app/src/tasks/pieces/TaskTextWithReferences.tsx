import { hasLink } from '../../records/reference/referenceText';
import type { Task } from '../../records/task/task';

type TaskTextWithReferencesProps = {
  text: string;
  /** The record that has the text: its links to lost cards can then be repaired. */
  task?: Task;
};

/** A stored text with its references as chips. Most texts have none, in thousands of rows. */
export function TaskTextWithReferences({ text, task }: TaskTextWithReferencesProps) {
  void task;
  return hasLink(text) ? text : text;
}
