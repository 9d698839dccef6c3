import type { Task } from '../task/task';
import { hasLink, splitReferenceSegments } from './referenceText';

/** A task's text as it is read out, with the labels of its references in place of their links. */
export function getTaskLabel({ text }: Pick<Task, 'text'>): string {
  // Outside writers may have stored a number, or nothing.
  if (!hasLink(text)) return String(text ?? '');
  return splitReferenceSegments(text)
    .map((segment) => ('kind' in segment ? segment.label : segment.text))
    .join('');
}
