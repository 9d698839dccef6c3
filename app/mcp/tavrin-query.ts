/*
 * Answers questions about one snapshot: its tasks, the cards on its board, a search over both, and
 * what matters today. Stored values are untyped, so they pass through `readTasks` or `readCards`
 * before they are filtered, and the shared `describe` functions shape the tasks and cards that are
 * returned. Nothing is kept between calls. With the snapshots of `createSnapshotReader`, touching
 * a key of `data` may parse it, so the functions should read only the keys they need.
 */
import { isItemArchived } from '../src/records/card/boardArchive';
import type { BoardItem } from '../src/records/card/boardItem';
import { getItemPartition } from '../src/records/card/itemPartition';
import { readCards } from '../src/records/card/readCard';
import { getItemCreatedMs } from '../src/records/reference/referenceCandidates';
import { readTasks } from '../src/records/task/readTask';
import type { TaskListKey } from '../src/records/task/task';
import { parseStoredDate } from '../src/utils/dateUtils';
import { isRecord } from '../src/utils/isRecord';
import {
  chooseTaskLists,
  describeCard,
  describeCycle,
  describeTask,
  type FoundCard,
  type ListChoice,
  splitDueTasks,
  TASK_LISTS,
} from '../supabase/functions/_shared/describeRecords';

/** The copy of the user's data that the desktop application has last written for other programs. */
export type Snapshot = { exportedAt?: unknown; data: Readonly<Record<string, unknown>> };

type TaskFilter = ListChoice & {
  done?: boolean;
  partition?: string;
  limit?: number;
  offset?: number;
};

export function listTasks({ exportedAt, data }: Snapshot, filter: TaskFilter = {}) {
  const { source, includeArchived, includeCancelled, done, partition, offset = 0 } = filter;
  // A `source` can't be combined with an include flag that is true. A flag that is false does no
  // harm.
  if (source && (includeArchived || includeCancelled)) throw new Error('invalid_source');
  // Sorting happens within each list, before they are joined, so the tasks of two lists never mix.
  // A task without an order counts as 0.
  const found = chooseTaskLists(filter)
    .flatMap((list) =>
      readTasks(data[list])
        .map((task) => describeTask(task, list))
        .sort((left, right) => (left.order ?? 0) - (right.order ?? 0)),
    )
    .filter((task) => done === undefined || task.done === done)
    .filter((task) => partition === undefined || task.partition === partition);
  // With 45 tasks found, offset 20 and limit 10 end at 30, which is also the next offset. Offset
  // 40 ends at 50, past the last task, so `nextOffset` is null. Without a limit it is null as
  // well.
  const end = offset + (filter.limit ?? found.length);
  const nextOffset = end < found.length ? end : null;
  return { exportedAt, tasks: found.slice(offset, end), total: found.length, nextOffset };
}

type BoardFilter = {
  tab?: string;
  tabsOnly?: boolean;
  query?: string;
  since?: string;
  sort?: 'recent' | 'snapshot';
  limit?: number;
  includeFullContent?: boolean;
  contentLimit?: number;
};

export function listBoardItems({ exportedAt, data }: Snapshot, filter: BoardFilter = {}) {
  const { tab, query = '', since, sort = 'recent', limit = 30, contentLimit = 500 } = filter;
  const cards = readCards(data['nefo-pasteboard']).filter((card) => !isItemArchived(card));
  // Collected before the filters below, so the answer names the tabs of all unarchived cards, even
  // when `tab` or `query` narrows the items. Cards without a tab add nothing.
  const tabs = [...new Set(cards.flatMap((card) => getItemPartition(card) ?? []))];
  if (filter.tabsOnly) return { exportedAt, tabs };

  const from = readTime(since);
  // `readTime` gives 0 for a missing date and for an unreadable one. Only a date that was given
  // can be refused.
  if (since && !from) throw new Error('invalid_since');
  // An empty `tab` selects the cards that stand in no tab, while an undefined one selects all.
  const found = cards
    .filter((card) => tab === undefined || tab === (getItemPartition(card) ?? ''))
    .filter((card) => !from || readTime(card.updatedAt ?? card.createdAt) >= from)
    .filter((card) => hasText(card, query));
  if (sort === 'recent') {
    // Each card's creation time is worked out once, since sorting compares a card many times. The
    // order goes by creation, although `since` looks at the last update first. With `snapshot`,
    // cards keep their stored order.
    const created = new Map(found.map((card) => [card, getItemCreatedMs(card)]));
    found.sort((left, right) => (created.get(right) ?? 0) - (created.get(left) ?? 0));
  }
  const shorten = (card: BoardItem) =>
    filter.includeFullContent ? card : shortenCard(card, contentLimit);
  return {
    exportedAt,
    tabs,
    items: found.slice(0, limit).map((card) => describeCard(shorten(card))),
  };
}

/** Lists open tasks first, then cards, then archived and cancelled tasks. */
export function search(
  { data }: Snapshot,
  { query, limit = 20 }: { query: string; limit?: number },
) {
  const findTasks = (list: TaskListKey) =>
    readTasks(data[list])
      .filter((task) => hasText(task, query))
      .map((task) => ({ type: 'task', item: describeTask(task, list) }));
  // The search runs over the full texts and shortens afterwards, so the matching words may lie
  // beyond the 500 characters that are returned.
  const cards = readCards(data['nefo-pasteboard'])
    .filter((card) => hasText(card, query))
    .map((card) => ({ type: 'board', item: describeCard(shortenCard(card, 500)) }));
  const results = [
    ...findTasks(TASK_LISTS.active),
    ...cards,
    ...findTasks(TASK_LISTS.archived),
    ...findTasks(TASK_LISTS.cancelled),
  ];
  // The limit cuts the joined list. If 20 open tasks match and the limit is 20, no card is
  // returned.
  return { query, results: results.slice(0, limit) };
}

export function getTodayContext(snapshot: Snapshot) {
  const { exportedAt, data } = snapshot;
  // This is the day in UTC. Due tasks and cycle both get this one value, so they can't disagree at
  // midnight.
  const date = new Date().toISOString().slice(0, 10);
  return {
    date,
    exportedAt,
    ...splitDueTasks(readTasks(data[TASK_LISTS.active]), date),
    recentBoardItems: listBoardItems(snapshot, { limit: 5 }).items,
    cycle: describeCycle(data['nefo-cycle'], date),
  };
}

const readTime = (time: unknown) => parseStoredDate(time)?.getTime() ?? 0;

/**
 * Only strings under these names are searched, at any depth. A match in an id or a date doesn't
 * count.
 */
const WORDS = new Set(['text', 'content', 'title', 'note']);

/** Whether any text that a user sees in the record contains the query. */
function hasText(value: unknown, query: string): boolean {
  const words = query.trim().toLowerCase();
  // A blank query matches everything, which is why `listBoardItems` can pass its empty default.
  return !words || search(value);

  function search(value: unknown): boolean {
    if (Array.isArray(value)) return value.some(search);
    if (!isRecord(value)) return false;
    return Object.entries(value).some(([name, member]) =>
      typeof member === 'string'
        ? WORDS.has(name) && !member.startsWith('data:') && member.toLowerCase().includes(words)
        : name !== '_boardSync' && search(member),
    );
  }
}

/** Shortens the texts of a card, since a picture within one would be longer than all else together. */
function shortenCard(card: BoardItem, length: number): FoundCard {
  const { content, note, thoughts = [] } = card;
  // A text of exactly `length` characters is returned whole and not marked as truncated.
  const isLong = (text: unknown) => String(text ?? '').length > length;
  const shorten = (text: string) => String(text).slice(0, length);
  return {
    ...card,
    content: shorten(content),
    contentTruncated: isLong(content),
    ...(note && { note: shorten(note) }),
    thoughts: thoughts.map((thought) => ({ ...thought, content: shorten(thought.content) })),
    detailsTruncated: isLong(note) || thoughts.some((thought) => isLong(thought.content)),
  };
}
