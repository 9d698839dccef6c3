/*
 * Joins the chosen page, the stored settings and the counted tasks into the data behind the dots
 * and the list. A rename goes the other way: `renamePage` writes to the settings, and the next
 * render reads the name back from there. The settings stay `unknown` until `readPageSetting` has
 * checked them, both for display and before a change is merged.
 */
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { useStickyState } from '../../../hooks/useStickyState';
import { mergeTexts } from '../../../records/mergeTexts';
import type { Task, TaskPartition } from '../../../records/task/task';
import { isWriting } from '../../../writing/caret';
import { useSharedChoice } from '../../../writing/useSharedChoice';
import { countPages, PAGES, type PageSetting, readPageSetting } from './pageSettings';

/** The page that the task list shows, and the names, colours and numbers of tasks of all pages. */
export function useTaskPages(tasks: readonly Task[]) {
  const { t } = useTranslation();
  const [stored, setPage] = useSharedChoice<TaskPartition>(
    'all',
    'nefo-brain-dump-page',
    isWriting,
  );
  const [settings, setSettings] = useStickyState<unknown>({}, 'nefo-brain-dump-page-names');
  const figures = useMemo(() => countPages(tasks), [tasks]);

  const titles = {
    'brain-dump-primary': t('brainDump.pages.primary'),
    all: t('brainDump.pages.all'),
    'brain-dump-secondary': t('brainDump.pages.secondary'),
  };
  // The page `all` keeps its translated title whatever is stored, and so does a page with an empty
  // name.
  const pages = PAGES.map((id) => {
    const { name, color } = readPageSetting(settings, id);
    return {
      id,
      title: titles[id],
      name: (id !== 'all' && name) || titles[id],
      color,
      ...figures[id],
    };
  });

  return {
    page: PAGES.includes(stored) ? stored : 'all',
    setPage,
    pages,
    /** If another window has renamed the page since it had the former name, both changes stay. */
    renamePage(id: TaskPartition, change: Partial<PageSetting>, formerName: string) {
      if (id === 'all' || !Object.keys(change).length) return;
      // Works on the settings as they are at the time of the update, not on those of the last
      // render.
      setSettings((stored: unknown) => {
        const current = readPageSetting(stored, id);
        const { name, color } = { ...current, ...change };
        // If only the colour changes, `merged` is undefined and the current name stays. An emptied
        // name gives '', which `??` keeps, so the page shows its title again.
        const merged =
          change.name && mergeTexts(formerName, current.name || titles[id], change.name);
        // `Object` turns null into an empty object, and the spread keeps the entries of the other
        // pages.
        return { ...Object(stored), [id]: { name: (merged ?? name).trim(), color } };
      });
    },
  };
}

export type TaskPages = ReturnType<typeof useTaskPages>;
export type TaskPage = TaskPages['pages'][number];
