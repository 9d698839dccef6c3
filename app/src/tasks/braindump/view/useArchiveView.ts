import { useMemo, useState } from 'react';
import type { TaskId } from '../../../records/task/task';
import { useTextDrafts } from '../../pieces/useTextDrafts';
import type { TaskLists } from '../../taskLists';
import type { TaskOperations } from '../taskOperations';

export type ArchiveTab = 'completed' | 'cancelled';

export type ArchiveView = ReturnType<typeof useArchiveView>;

/** Whether the archive is open, and what it shows. Closing it keeps the search for the next time. */
export function useArchiveView(
  isFirstOpen: boolean,
  { archivedTasks, cancelledTasks }: Pick<TaskLists, 'archivedTasks' | 'cancelledTasks'>,
  operations: TaskOperations,
) {
  const [isOpen, setOpen] = useState(isFirstOpen);
  const [editedId, setEditedId] = useState<TaskId | null>(null);
  const [tab, setTab] = useState<ArchiveTab>('completed');
  const [search, setSearch] = useState('');
  const [onlyFavorites, setOnlyFavorites] = useState(false);

  const tasks = useMemo(
    () => [...archivedTasks, ...cancelledTasks],
    [archivedTasks, cancelledTasks],
  );
  const drafts = useTextDrafts('archive', tasks, ({ taskId, part, record, text }, isBlur) => {
    if (part === 'date') return operations.saveDueDateEdit(taskId, text, record);
    return part === 'step'
      ? operations.saveArchivedSubtaskEdit(taskId, record.id, text, isBlur, record)
      : operations.saveArchivedTaskEdit(taskId, text, isBlur, record);
  });

  return useMemo(
    () => ({
      isOpen,
      drafts,
      /** The id of the task that is being edited. It also shows a field for another step. */
      editedId,
      tab,
      search,
      onlyFavorites,
      setEditedId,
      setTab,
      setSearch,
      setOnlyFavorites,
      setOpen(isOpen: boolean) {
        setOpen(isOpen);
        setEditedId(null);
      },
      /** Opens the archive without a search or filter, which could hide the task that a link leads to. */
      showAll(next: ArchiveTab) {
        setTab(next);
        setSearch('');
        setOnlyFavorites(false);
        setOpen(true);
      },
    }),
    [isOpen, drafts, editedId, tab, search, onlyFavorites],
  );
}
