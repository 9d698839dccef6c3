/*
 * Turns stored settings and a list of tasks into what a page's dot shows: a name, a colour and two
 * numbers. Stored data goes through `readPageSetting`, which puts a default in place of what it
 * cannot use, so that callers can look up the colour without a check. `countPages` goes through
 * the tasks once and builds new figures at each call. The colour table is also the list of valid
 * colour names.
 */
import type { Task, TaskPartition } from '../../../records/task/task';
import { BRAIN_DUMP_PARTITIONS, getTaskPartition } from '../../../records/task/taskPartition';

type PageColor = keyof typeof PAGE_COLORS;
export type PageSetting = { name: string; color: PageColor };
type PageFigures = { count: number; done: number };

export const PAGES: readonly TaskPartition[] = Object.values(BRAIN_DUMP_PARTITIONS);

/**
 * `progress` and `track` are plain CSS colours because `PageDot` writes them into an inline
 * gradient. The others are class names.
 */
export const PAGE_COLORS = {
  blue: {
    progress: 'rgb(2 132 199)',
    track: 'rgb(186 230 253)',
    tint: 'bg-sky-100 dark:bg-sky-950',
    text: 'text-sky-950 dark:text-sky-200',
    swatch: 'bg-sky-500',
  },
  amber: {
    progress: 'rgb(217 119 6)',
    track: 'rgb(253 230 138)',
    tint: 'bg-amber-100 dark:bg-amber-950',
    text: 'text-amber-950 dark:text-amber-200',
    swatch: 'bg-amber-500',
  },
  rose: {
    progress: 'rgb(225 29 72)',
    track: 'rgb(253 164 175)',
    tint: 'bg-rose-100 dark:bg-rose-950',
    text: 'text-rose-950 dark:text-rose-200',
    swatch: 'bg-rose-500',
  },
  emerald: {
    progress: 'rgb(5 150 105)',
    track: 'rgb(167 243 208)',
    tint: 'bg-emerald-100 dark:bg-emerald-950',
    text: 'text-emerald-950 dark:text-emerald-200',
    swatch: 'bg-emerald-500',
  },
};

/**
 * The order of the colour buttons in `PageNameField`. A colour added to the table can be picked
 * only once it is listed here too.
 */
export const PAGE_COLOR_ORDER: readonly PageColor[] = ['blue', 'amber', 'rose', 'emerald'];

/**
 * Reads the name and colour of a page. Older versions stored only the name, and an import may have
 * brought anything.
 */
export function readPageSetting(stored: unknown, page: TaskPartition): PageSetting {
  const entry = (stored as Record<string, unknown> | null)?.[page];
  const { name, color } = (entry ?? {}) as Partial<PageSetting>;
  // A stored 'Work ' gives the name 'Work' in blue, since a string has no `color`.
  const text = typeof entry === 'string' ? entry : name;
  return {
    name: typeof text === 'string' ? text.trim() : '',
    color: page !== 'all' && color && Object.hasOwn(PAGE_COLORS, color) ? color : 'blue',
  };
}

/** Counts the tasks of each page. `all` counts every task. */
export function countPages(tasks: readonly Task[]): Record<TaskPartition, PageFigures> {
  // A function, because `count` changes the figures in place and a shared object would mix the
  // pages.
  const none = () => ({ count: 0, done: 0 });
  const pages = { 'brain-dump-primary': none(), all: none(), 'brain-dump-secondary': none() };
  for (const task of tasks) {
    const page = getTaskPartition(task);
    count(pages.all, task);
    // Without this check, a task whose partition is `all` would count twice there.
    if (page !== 'all') count(pages[page], task);
  }
  return pages;
}

function count(figures: PageFigures, { done }: Task) {
  figures.count++;
  if (done === true) figures.done++;
}
