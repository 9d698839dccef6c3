import { hasLink, splitReferenceSegments } from '../../records/reference/referenceText';
import type { Task } from '../../records/task/task';
import { lazyWithRetry } from '../../services/lazyWithRetry';

export type TaskTextWithReferencesProps = {
  text: string;
  /** The record that holds the text. If it is given, its links to deleted cards can be repaired. */
  task?: Task;
};

/**
 * A stored text with its links as chips. Most texts have no links, so thousands of rows need not
 * render a component for chips.
 */
export function TaskTextWithReferences(props: TaskTextWithReferencesProps) {
  return hasLink(props.text) ? <TextWithChips {...props} /> : props.text;
}

const TextWithChips = lazyWithRetry(
  () => import('./TextWithChips'),
  'task-text-chips',
  ({ text }: TaskTextWithReferencesProps) =>
    splitReferenceSegments(text).map((segment, index) =>
      'kind' in segment ? (
        // Leaves room for the icon of the chip that will replace this text, so that the note keeps
        // its size.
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
