import { useMemo, useState } from 'react';
import type { TaskId } from '../../../records/task/task';
import { useTextDrafts } from '../../pieces/useTextDrafts';
import type { TaskLists } from '../../taskLists';
import type { TaskOperations } from '../taskOperations';

export type ArchiveTab = 'completed' | 'cancelled';

export type ArchiveView = ReturnType<typeof useArchiveView>;

/** What the look back shows. Closing it keeps the search for the next time. */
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
  const drafts = useTextDrafts('archive', tasks, ({ taskId, part, record, text }, isBlur) =>
    part === 'step'
      ? operations.saveArchivedSubtaskEdit(taskId, record.id, text, isBlur, record)
      : operations.saveArchivedTaskEdit(taskId, text, isBlur, record),
  );

  return useMemo(
    () => ({
      isOpen,
      drafts,
      /** The task that is being edited and may get more steps. */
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
      /** Nothing may hide the one task that a link leads to. */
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
