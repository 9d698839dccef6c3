/*
 * Turns a stored text into plain strings and link chips, in the order of its segments. Chips for
 * tasks and for other records differ in that only the latter can be given a repair function, which
 * needs the task that holds the text.
 */
import { useContext } from 'react';
import { splitReferenceSegments } from '../../records/reference/referenceText';
import { BoardReferenceLink } from '../../references/chips/BoardReferenceLink';
import { TaskReferenceLink } from '../../references/chips/TaskReferenceLink';
import { RenameReferenceContext } from '../../services/storedReferences';
import type { TaskTextWithReferencesProps } from './TaskTextWithReferences';

export default function TextWithChips({ text, task }: TaskTextWithReferencesProps) {
  const renameReference = useContext(RenameReferenceContext);
  return splitReferenceSegments(text).map((segment, index) => {
    if (!('kind' in segment)) return segment.text;
    const { kind, id, label, address } = segment;
    // The same record may be linked twice in one text, so its id alone would not be unique.
    const key = `${index}:${id}`;
    if (kind === 'task') {
      return (
        <TaskReferenceLink key={key} id={id} href={address} iconOnly>
          {label}
        </TaskReferenceLink>
      );
    }
    return (
      <BoardReferenceLink
        key={key}
        href={address}
        fallbackTitle={label}
        iconOnly
        onRepair={task && ((item) => renameReference(task, id, item))}
      />
    );
  });
}
