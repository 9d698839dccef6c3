import { useContext } from 'react';
import { hasLink, splitReferenceSegments } from '../../records/reference/referenceText';
import { buildBoardPermalink } from '../../records/reference/tavrin-permalinks';
import type { Task } from '../../records/task/task';
import { BoardReferenceLink } from '../../references/chips/BoardReferenceLink';
import { TaskReferenceLink } from '../../references/chips/TaskReferenceLink';
import { RenameReferenceContext } from '../../services/storedReferences';

type TaskTextWithReferencesProps = {
  text: string;
  /** The record that has the text: its links to lost cards can then be repaired. */
  task?: Task;
};

/** A stored text with its references as chips. Most texts have none, in thousands of rows. */
export function TaskTextWithReferences(props: TaskTextWithReferencesProps) {
  return hasLink(props.text) ? <TextWithChips {...props} /> : props.text;
}

function TextWithChips({ text, task }: TaskTextWithReferencesProps) {
  const renameReference = useContext(RenameReferenceContext);
  return splitReferenceSegments(text).map((segment, index) => {
    if (!('kind' in segment)) return segment.text;
    const { kind, id, label } = segment;
    const key = `${index}:${id}`;
    if (kind === 'task') {
      return (
        <TaskReferenceLink key={key} id={id} iconOnly>
          {label}
        </TaskReferenceLink>
      );
    }
    return (
      <BoardReferenceLink
        key={key}
        href={buildBoardPermalink(id)}
        fallbackTitle={label}
        iconOnly
        onRepair={task && ((item) => renameReference(task, id, item))}
      />
    );
  });
}
