import { useMemo, useState } from 'react';
import type { TaskId } from '../../../records/task/task';

export type ArchiveTab = 'completed' | 'cancelled';

export type ArchiveView = ReturnType<typeof useArchiveView>;

/** What the look back shows. Closing it keeps the search for the next time. */
export function useArchiveView(isFirstOpen: boolean) {
  const [isOpen, setOpen] = useState(isFirstOpen);
  const [editedId, setEditedId] = useState<TaskId | null>(null);
  const [tab, setTab] = useState<ArchiveTab>('completed');
  const [search, setSearch] = useState('');
  const [onlyFavorites, setOnlyFavorites] = useState(false);

  return useMemo(
    () => ({
      isOpen,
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
    [isOpen, editedId, tab, search, onlyFavorites],
  );
}
