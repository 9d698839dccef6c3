import { hasLink, splitReferenceSegments } from '../../records/reference/referenceText';
import type { Task } from '../../records/task/task';

/** A task's text as it is read out, with the labels of its references in place of their links. */
export function getTaskLabel({ text }: Task): string {
  if (!hasLink(text)) return text;
  return splitReferenceSegments(text)
    .map((segment) => ('kind' in segment ? segment.label : segment.text))
    .join('');
}
