/*
 * Answers the tools that only read. Each entry of READS takes input that has been checked, turns
 * it into one query of the database, and shapes the records found for the client. runTool looks
 * tools up here by name and treats those it doesn't find as writes, so a reading tool has to be
 * listed under its exact name.
 */
import { SNAPSHOT_KEYS } from '../../../mcp/snapshot-keys';
import type { Task, TaskListKey } from '../../../src/records/task/task';
import { parseStoredDate } from '../../../src/utils/dateUtils';
import {
  chooseTaskLists,
  describeCard,
  describeCycle,
  describeTask,
  type FoundCard,
  type ListChoice,
  splitDueTasks,
} from '../_shared/describeRecords';
import type { Database } from './database';
import { createImageAddress } from './images';
import type { Input } from './readInput';
import { refuse } from './refusal';

type Read = (database: Database, input: Input) => Promise<object>;

const DAY_MS = 86_400_000;

const CLOUD_SNAPSHOT_KEYS = [
  ...SNAPSHOT_KEYS,
  'nefo-pasteboard-tabs',
  'nefo-pasteboard-archived-tabs',
];

export const READS: Record<string, Read> = {
  async get_snapshot(database) {
    const { answer, exportedAt } = await database.read('snapshot', { keys: CLOUD_SNAPSHOT_KEYS });
    const about = { app: 'Tavrin', source: 'cloud-sync', readonly: true, exportedAt };
    return { snapshot: { ...about, data: answer } };
  },

  async list_tasks(database, input) {
    const { source, includeArchived, includeCancelled, ...filters } = input;
    const { limit = 100, offset = 0 } = filters as { limit?: number; offset?: number };
    // Giving either flag is enough, even as false: the answer then names the list of each task.
    const isCombined = (includeArchived ?? includeCancelled) !== undefined;
    if (source && isCombined) refuse(400, 'invalid_source');
    // Takes the whole input, since `source` and the two flags were split off from the filters
    // above.
    const lists = chooseTaskLists(input as ListChoice);

    const { answer } = await database.read<{ total: number; found: [TaskListKey, Task][] }>(
      'list_tasks',
      { ...filters, lists, limit, offset },
    );
    const { total, found } = answer;
    // With offset 100 and limit 100, a total of 201 gives 200 as the next offset, and a total of
    // 200 gives null.
    const next = offset + limit;
    return {
      tasks: found.map(([list, task]) => (isCombined ? describeTask(task, list) : task)),
      total,
      nextOffset: next < total ? next : null,
    };
  },

  async search(database, { query, limit = 20 }) {
    const { answer } = await database.read<[TaskListKey | 'nefo-pasteboard', unknown][]>('search', {
      query,
      limit,
    });
    const results = answer.map(([list, record]) =>
      list === 'nefo-pasteboard'
        ? { type: 'board', item: describeCard(record as FoundCard) }
        : { type: 'task', item: describeTask(record as Task, list) },
    );
    return { query, results };
  },

  async list_board_items(database, input) {
    const { view, tabsOnly, includeFullContent, since, ...filters } = input;
    const { limit = 30, sort = 'recent', contentLimit = 500 } = filters as Record<string, number>;
    const isWidget = view === 'widget';
    if (isWidget && (tabsOnly || includeFullContent)) refuse(400, 'invalid_view');
    // Null stands both for no time and for one that can't be parsed, so the next line looks at
    // `since` again to tell them apart.
    const from = since === undefined ? null : parseStoredDate(since);
    if (since !== undefined && !from) refuse(400, 'invalid_since');

    // With `tabsOnly`, a limit of 0 still brings the tabs but no cards. A widget gets 5 cards at
    // most, and full content means a limit too high to matter.
    const { answer, exportedAt } = await database.read<Board>('list_board', {
      ...filters,
      sort,
      since: from?.toISOString(),
      limit: tabsOnly ? 0 : isWidget ? Math.min(limit, 5) : limit,
      contentLimit: includeFullContent ? 2 ** 30 : contentLimit,
    });
    const items = answer.items.map(describeCard);
    if (isWidget) {
      const titles = items.map(({ id, title, thoughts: [thought] }) => ({
        id,
        title,
        preview: (thought?.content ?? '').slice(0, 80),
      }));
      // The total is capped by the limit asked for, not by the 5 cards shown: with a limit of 30,
      // 12 matches give 12 and 40 give 30.
      return { items: titles, total: Math.min(answer.total, limit) };
    }
    const { tabs } = answer;
    return tabsOnly ? { exportedAt, tabs } : { exportedAt, tabs, items };
  },

  async get_today_context(database) {
    // The clock is read once, so that both dates below stay one day apart even around midnight.
    // They are days in UTC.
    const now = Date.now();
    const date = new Date(now).toISOString().slice(0, 10);
    // Also reads what is due tomorrow: written in another time zone, its time may belong to today.
    const until = new Date(now + DAY_MS).toISOString().slice(0, 10);
    const { answer, exportedAt } = await database.read<{
      due: Task[];
      board: Board;
      cycle: unknown;
    }>('today', { until });
    // The day after was read too, so splitDueTasks has to sort out by `date` what belongs to
    // today.
    return {
      date,
      exportedAt,
      ...splitDueTasks(answer.due, date),
      recentBoardItems: answer.board.items.map(describeCard),
      cycle: describeCycle(answer.cycle, date),
    };
  },

  async get_board_image(database, { id }) {
    const { answer } = await database.read<{ path: string } | null>('find_image', { id });
    // The answer holds an address that expires, not the picture itself.
    return answer
      ? createImageAddress(database.project, answer.path)
      : refuse(404, 'image_not_found');
  },
};

type Board = { tabs: string[]; total: number; items: FoundCard[] };
