/*
 * Passes each typed letter up to the owner of the search text and offers earlier searches as chips
 * below the field. A search enters the stored list when the user presses Enter; pressing a chip
 * only changes the search text.
 */
import { useDeferredValue, useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { useAsyncStickyState } from '../../../hooks/useAsyncStickyState';
import type { Task } from '../../../records/task/task';
import { taskMatchesSearch } from '../../../records/task/taskMatchesSearch';
import { Chip } from '../../../ui/Chip';
import { SearchField } from '../../../ui/SearchField';

type ArchiveSearchProps = {
  /**
   * All tasks of the current tab, not just those that the search finds.
   */
  tasks: readonly Task[];
  search: string;
  onSearch: (search: string) => void;
};

const MOST_RECENT = 5;

/** The search field, with the last searches and how many tasks each of them finds. */
export function ArchiveSearch({ tasks, search, onSearch }: ArchiveSearchProps) {
  const { t } = useTranslation();
  const [recent, setRecent] = useAsyncStickyState<readonly string[]>(
    NONE,
    'nefo-recent-archive-searches',
  );
  // Counting in thousands of tasks would delay the view, so the numbers follow after it.
  const searched = useDeferredValue<readonly Task[]>(tasks, NONE);
  // Every remembered search goes through all tasks, so the counts are kept until the searches or
  // the tasks change.
  const terms = useMemo(
    () =>
      recent.map((term) => ({
        term,
        count: searched.filter((task) => taskMatchesSearch(task, term)).length,
      })),
    [recent, searched],
  );
  // A repeated search moves to the front instead of appearing twice: `b` added to `f, b, a` gives
  // `b, f, a`. The sixth one drops out at the end.
  const remember = (term: string) =>
    setRecent((recent) =>
      [term, ...recent.filter((other) => other !== term)].slice(0, MOST_RECENT),
    );

  return (
    <>
      <SearchField
        value={search}
        onChange={onSearch}
        placeholder={t('brainDump.searchArchived')}
        onKeyDown={({ key }) => {
          if (key === 'Enter' && search.trim()) remember(search.trim());
        }}
      />
      {terms.length > 0 && (
        <div className="mt-2 flex flex-wrap gap-1.5">
          {terms.map(({ term, count }) => {
            // The comparison is exact, while stored searches are trimmed. With `plant ` in the
            // field, the chip `plant` is not marked, and pressing it sets the search to `plant`
            // instead of clearing it.
            const isCurrent = term === search;
            return (
              <Chip
                key={term}
                aria-pressed={isCurrent}
                onClick={() => onSearch(isCurrent ? '' : term)}
                className="ph-no-capture touch-target min-h-7 min-w-0 gap-1.5 px-2.5 py-0 text-hint aria-pressed:bg-accent-soft aria-pressed:text-accent-ink"
              >
                <span className="truncate">{term}</span>
                <span className="text-muted tabular-nums">{searched !== NONE && count}</span>
              </Chip>
            );
          })}
        </div>
      )}
    </>
  );
}

/**
 * One shared array, because its identity has a meaning: while `searched` is still this very array,
 * the chips show no number. A tab without tasks has an array of its own and shows 0.
 */
const NONE: readonly never[] = [];
