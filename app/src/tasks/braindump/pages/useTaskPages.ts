import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { useStickyState } from '../../../hooks/useStickyState';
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
    renamePage(id: TaskPartition, change: Partial<PageSetting>) {
      if (id === 'all' || !Object.keys(change).length) return;
      setSettings((stored: unknown) => {
        const { name, color } = { ...readPageSetting(stored, id), ...change };
        return { ...Object(stored), [id]: { name: name.trim(), color } };
      });
    },
  };
}

export type TaskPages = ReturnType<typeof useTaskPages>;
export type TaskPage = TaskPages['pages'][number];
