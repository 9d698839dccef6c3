/*
 * Looks a task up in the three stored lists and renders a heading when it is found among the
 * archived or cancelled ones. An id that is in none of them renders nothing.
 */
import { ArchiveIcon } from 'lucide-react';
import { useTranslation } from 'react-i18next';
import type { TaskId } from '../records/task/task';
import { findTaskByReference } from '../utils/taskIdentity';
import { useTaskList } from './useTaskList';

/** Says of a task that is no longer in the list where it is now. */
export default function PutAwayNote({ taskId }: { taskId: TaskId }) {
  const { t } = useTranslation();
  const [tasks] = useTaskList('nefo-tasks');
  const [archived] = useTaskList('nefo-archived-tasks');
  const [cancelled] = useTaskList('nefo-cancelled-tasks');
  // The active list wins: a task that is also in another list gets no note. Archived comes before
  // cancelled in the same way.
  if (findTaskByReference(tasks, taskId)) return null;
  const isArchived = findTaskByReference(archived, taskId);
  if (!isArchived && !findTaskByReference(cancelled, taskId)) return null;
  return (
    <h2 className="flex items-center gap-2 px-2 font-semibold text-body">
      <ArchiveIcon className="size-4 text-clay" />
      {t(`brainDump.${isArchived ? 'archived' : 'cancelled'}`)}
    </h2>
  );
}
