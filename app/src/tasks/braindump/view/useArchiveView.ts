import { useMemo, useState } from 'react';

export type ArchiveTab = 'completed' | 'cancelled';

export type ArchiveView = ReturnType<typeof useArchiveView>;

/** What the look back shows. Closing it keeps the search for the next time. */
export function useArchiveView(isFirstOpen: boolean) {
  const [isOpen, setOpen] = useState(isFirstOpen);
  const [tab, setTab] = useState<ArchiveTab>('completed');
  const [search, setSearch] = useState('');
  const [onlyFavorites, setOnlyFavorites] = useState(false);

  return useMemo(
    () => ({
      isOpen,
      tab,
      search,
      onlyFavorites,
      setOpen,
      setTab,
      setSearch,
      setOnlyFavorites,
      /** Nothing may hide the one task that a link leads to. */
      showAll(next: ArchiveTab) {
        setTab(next);
        setSearch('');
        setOnlyFavorites(false);
        setOpen(true);
      },
    }),
    [isOpen, tab, search, onlyFavorites],
  );
}
