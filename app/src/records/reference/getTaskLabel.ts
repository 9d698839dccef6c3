import type { Task } from '../task/task';
import { hasLink, type Reference, splitReferenceSegments } from './referenceText';

/**
 * The text of a task with a name in place of each link: its label, unless `getName` returns another
 * one.
 */
export function getTaskLabel(
  { text }: Pick<Task, 'text'>,
  getName = ({ label }: Reference) => label,
): string {
  // Programs outside may have stored a number, or no text.
  if (!hasLink(text)) return String(text ?? '');
  return splitReferenceSegments(text)
    .map((segment) => ('kind' in segment ? getName(segment) : segment.text))
    .join('');
}
