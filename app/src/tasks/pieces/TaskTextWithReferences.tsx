import { hasLink, splitReferenceSegments } from '../../records/reference/referenceText';
import type { Task } from '../../records/task/task';
import { lazyWithRetry } from '../../services/lazyWithRetry';

export type TaskTextWithReferencesProps = {
  text: string;
  /** The record that has the text: its links to lost cards can then be repaired. */
  task?: Task;
};

/** A stored text with its references as chips. Most texts have none, in thousands of rows. */
export function TaskTextWithReferences(props: TaskTextWithReferencesProps) {
  return hasLink(props.text) ? <TextWithChips {...props} /> : props.text;
}

const TextWithChips = lazyWithRetry(
  () => import('./TextWithChips'),
  'task-text-chips',
  ({ text }: TaskTextWithReferencesProps) =>
    splitReferenceSegments(text).map((segment, index) =>
      'kind' in segment ? (
        // As wide as the chip that follows, so that no note changes its size.
        // biome-ignore lint/suspicious/noArrayIndexKey: the segments of a text never change places.
        <span key={index} className="ps-6.5">
          {segment.label}
        </span>
      ) : (
        segment.text
      ),
    ),
  'late',
);
