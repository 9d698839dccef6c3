/*
 * Shows a reference to a task as a chip that opens the task's preview, or as a plain address link
 * when the address is another local one and the task is unknown here. The tasks come from a
 * context, so the title follows them as they change.
 */
import { useContext } from 'react';
import { useTranslation } from 'react-i18next';
import { getTaskReferenceTitle } from '../../records/reference/getTaskReferenceTitle';
import { findTaskByAnyId } from '../../records/reference/referenceGraph';
import { isOtherLocalAddress } from '../../records/reference/referenceLinks';
import { buildTaskPermalink } from '../../records/reference/tavrin-permalinks';
import type { TaskId } from '../../records/task/task';
import { openTaskPreview } from '../../services/referencePreviews';
import { ReferenceTasksContext } from '../taskContexts';
import { LocalAddressLink } from './LocalAddressLink';
import { ReferenceChip } from './ReferenceChip';

type TaskReferenceLinkProps = {
  id: TaskId;
  /** The address as it stands in the text. */
  href?: string;
  /** The title to show if the task isn't on this device. */
  children: string;
  iconOnly?: boolean;
  showDetail?: boolean;
};

/** A link to a task, with the task's present title. */
export function TaskReferenceLink({
  id,
  href = buildTaskPermalink(id),
  children,
  iconOnly = false,
  showDetail = true,
}: TaskReferenceLinkProps) {
  const { i18n } = useTranslation();
  const tasks = useContext(ReferenceTasksContext);
  // Both checks are needed: an address that counts as another local one may still carry the id of
  // a known task, and then the chip with the present title wins.
  if (isOtherLocalAddress(href) && !findTaskByAnyId(tasks, id)) {
    return <LocalAddressLink href={href}>{children}</LocalAddressLink>;
  }
  const { title, detail } = getTaskReferenceTitle(tasks, id, children, i18n.language);
  // With `showDetail` off this is false, which `filter(Boolean)` below drops from the label.
  const note = showDetail && detail;
  return (
    <ReferenceChip
      kind="task"
      title={title}
      note={note}
      iconOnly={iconOnly}
      href={buildTaskPermalink(id)}
      aria-label={iconOnly ? [title, note].filter(Boolean).join(' · ') : undefined}
      onClick={(event) => openTaskPreview(event, id)}
    />
  );
}
