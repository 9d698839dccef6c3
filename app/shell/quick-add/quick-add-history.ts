/*
 * Builds what quick add shows as history from four stored lists: active, archived and cancelled
 * tasks, and recent searches. Each task is given a source and one time, then all are sorted
 * together, cut and turned into plain items. The searches are counted against the uncut archived
 * and cancelled tasks, so a count can exceed the number of items listed.
 */
import type { QuickAddHistory } from '../../src/bridge/requests';
import { readTasks } from '../../src/records/task/readTask';
import type { Task } from '../../src/records/task/task';
import { taskMatchesSearch } from '../../src/records/task/taskMatchesSearch';
import { parseStoredDate } from '../../src/utils/dateUtils';

type QuickAddHistoryItem = QuickAddHistory['items'][number];
type ReadList = (key: string) => Promise<readonly unknown[]>;

const MOST_ITEMS = 80;
const MOST_SEARCHES = 5;

/** The latest tasks, also archived and cancelled ones, and the latest searches among them. */
export async function getQuickAddHistory(
  readList: ReadList,
  now: number,
): Promise<QuickAddHistory> {
  const [active, archived, cancelled, searches] = await Promise.all([
    readWritten('nefo-tasks'),
    readWritten('nefo-archived-tasks'),
    readWritten('nefo-cancelled-tasks'),
    readList('nefo-recent-archive-searches'),
  ]);
  // Tasks that are done but still in `nefo-tasks` are not part of this, so they add nothing to the
  // search counts.
  const closed = [...archived, ...cancelled];
  const dated = [
    ...active.map((task) => date(task, task.done ? 'completed' : 'active')),
    ...archived.map((task) => date(task, 'archived')),
    ...cancelled.map((task) => date(task, 'cancelled')),
  ];
  return {
    items: dated
      .sort((left, right) => right.time - left.time)
      .slice(0, MOST_ITEMS)
      .map(toItem),
    recentSearches: searches
      .filter((query) => typeof query === 'string')
      .filter((query) => query.trim())
      .slice(0, MOST_SEARCHES)
      .map((query) => ({
        query,
        count: closed.filter((task) => taskMatchesSearch(task, query.trim())).length,
      })),
  };

  async function readWritten(key: string): Promise<readonly Task[]> {
    return readTasks(await readList(key)).filter(({ text }) => text.trim());
  }

  // The first date that is present decides, even if a later field holds a newer one. If it can't
  // be read, the others are not tried and the task counts as changed now, which puts it at the
  // top.
  function date(task: Task, source: QuickAddHistoryItem['source']) {
    const { updatedAt, archivedAt, cancelledAt, createdAt } = task;
    const changed = parseStoredDate(updatedAt ?? archivedAt ?? cancelledAt ?? createdAt);
    return { task, source, time: changed?.getTime() ?? now };
  }
}

/**
 * Expects a valid `time`, since `toISOString` throws on an invalid date.
 */
function toItem({ task, source, time }: Dated): QuickAddHistoryItem {
  const { id, text, subtasks = [] } = task;
  return { id, text: text.trim(), subtasks, source, updatedAt: new Date(time).toISOString() };
}

type Dated = { task: Task; source: QuickAddHistoryItem['source']; time: number };
