import type { Task } from '../task/task';
import { hasLink, type Reference, splitReferenceSegments } from './referenceText';

/** A task's text as it is read out, with names in place of its links: their labels, if nothing else. */
export function getTaskLabel(
  { text }: Pick<Task, 'text'>,
  getName = ({ label }: Reference) => label,
): string {
  // Outside writers may have stored a number, or nothing.
  if (!hasLink(text)) return String(text ?? '');
  return splitReferenceSegments(text)
    .map((segment) => ('kind' in segment ? getName(segment) : segment.text))
    .join('');
}
