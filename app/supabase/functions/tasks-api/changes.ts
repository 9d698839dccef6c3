import {
  applyArchiveTask,
  applyCreateBoardItem,
  applyCreateTask,
  applyUpdateTask,
} from '../../../mcp/tavrin-write';
import type { BoardItem } from '../../../src/records/card/boardItem';
import { normalizeTabList } from '../../../src/records/card/boardTabs';
import { readCards } from '../../../src/records/card/readCard';
import { readStored } from '../../../src/records/read/readStored';
import { followStamps } from '../../../src/records/task/followStamps';
import { readTasks } from '../../../src/records/task/readTask';
import type { Task } from '../../../src/records/task/task';
import { toCancelledTask } from '../../../src/records/task/taskLifecycle';
import { BRAIN_DUMP_PARTITIONS } from '../../../src/records/task/taskPartition';
import {
  BOARD_KEY,
  BOARD_RECOVERY_KEY,
  type StoredTabList,
  stampBoardItem,
  stampPartitionList,
} from '../../../src/utils/boardSync';
import { createUuid } from '../../../src/utils/createUuid';
import { parseStoredDate } from '../../../src/utils/dateUtils';
import { stampAfter } from '../../../src/utils/stampAfter';
import type { LineParser } from '../_shared/brainDumpInput';
import { createZoneParser } from './createZoneParser';
import type { Input } from './readInput';
import { refuse } from './refusal';

/** What the database answers when a change begins. */
export type Started = {
  version: string;
  /**
   * Set if the request id was used before. `answer` is what was answered then, or null if that was
   * another request. Nothing else is set in this case.
   */
  known?: { answer: object | null };
  found: { place: number; record: unknown } | null;
  /** When a record with this id was deleted, by the list from which it was deleted. */
  deletedAt: Record<string, string> | null;
  /** The length of the whole list, and the order of its first task, which is the lowest. */
  last: { count: number; firstOrder?: number | null };
  values: Record<string, StoredTabList | null> | null;
};

/** A place in a list and the record that is stored there. Null removes the record at this place. */
type Entry = [place: number, record: unknown];

type Change = {
  answer: object;
  lists: Record<string, Entry[]>;
  deletedAt?: Record<string, Record<string, string | null>>;
  values?: Record<string, unknown>;
};

type Write = { list: string; change: (started: Started, input: Input, at: number) => Change };

const FIRST = -1;
const MAX_TASKS = 5000;
const MAX_SUBTASKS = 30;
const MAX_THOUGHTS = 500;

const create: Write = {
  list: 'nefo-tasks',
  change({ last }, { timeZone = 'UTC', ...input }, at) {
    const isImport = 'input' in input;
    const parseLine = createZoneParser(String(timeZone), new Date(at));
    // New tasks are put before the first one. Nothing else is known here of the list.
    const first = { id: 0, text: '', order: last.firstOrder ?? 0 };
    const body = isImport ? input : parseTask(input as NewTask, parseLine);
    const page = { partition: BRAIN_DUMP_PARTITIONS.primary };
    const made = applyCreateTask([first], { ...page, ...body }, at, createUuid, parseLine);
    const tasks = made.tasks.slice(0, -1);
    tasks.forEach(checkLength);
    if (last.count + tasks.length > MAX_TASKS) refuse(409, 'too_many_tasks');
    return {
      answer: isImport ? { tasks } : { task: tasks[0] },
      lists: { 'nefo-tasks': tasks.map((task, index) => [index - tasks.length, task]) },
    };
  },
};

const update: Write = {
  list: 'nefo-tasks',
  change({ found }, input, at) {
    const { task: before, place } = readFound(found);
    const { id: _id, ...body } = input;
    const task = noteChange(
      before,
      applyUpdateTask([before], before.id, body, at, createUuid).task,
    );
    const count = task.subtasks?.length ?? 0;
    if (count > MAX_SUBTASKS && count > (before.subtasks?.length ?? 0)) {
      refuse(400, 'too_many_subtasks');
    }
    return { answer: { task }, lists: { 'nefo-tasks': [[place, task]] } };
  },
};

/**
 * The change that each tool makes, and the list in which it does. It gets only single records,
 * since reading the whole list would take too long.
 */
export const CHANGES: Record<string, Write> = {
  create_task: create,
  import_tasks: create,
  update_task: update,
  complete_task: {
    ...update,
    change: (started, input, at) => update.change(started, { ...input, done: true }, at),
  },

  archive_task: {
    list: 'nefo-tasks',
    change({ found, deletedAt }, _input, at) {
      const { task: before, place } = readFound(found);
      const marks = Object.entries(deletedAt ?? {}).map(([list, at]) => [
        list,
        { [before.id]: at },
      ]);
      const { task } = applyArchiveTask([before], [], Object.fromEntries(marks), before.id, at);
      return moveTo('nefo-archived-tasks', noteChange(before, task), place);
    },
  },

  delete_task: {
    list: 'nefo-tasks',
    change({ found, deletedAt }, _input, at) {
      const { task: before, place } = readFound(found);
      const now = new Date(at).toISOString();
      const task = toCancelledTask(before, now);
      const updatedAt = stampAfter(
        deletedAt?.['nefo-cancelled-tasks'],
        stampAfter(before.updatedAt, now),
      );
      const moved = moveTo('nefo-cancelled-tasks', { ...task, updatedAt }, place);
      // Tells the client to remove the task from its own list.
      return { ...moved, answer: { task: { ...task, updatedAt, deleted: true } } };
    },
  },

  set_archived_task_liked: {
    list: 'nefo-archived-tasks',
    change({ found }, { liked }, at) {
      const { task: before, place } = readFound(found);
      const updatedAt = stampAfter(before.updatedAt, new Date(at).toISOString());
      const task = noteChange(before, { ...before, liked: liked === true, updatedAt });
      return { answer: { task }, lists: { 'nefo-archived-tasks': [[place, task]] } };
    },
  },

  create_board_item: {
    list: BOARD_KEY,
    change({ values }, input, at) {
      const { item } = applyCreateBoardItem([], input, at);
      return {
        answer: answerCard(item),
        lists: { [BOARD_KEY]: [[FIRST, item]] },
        values: item.partition ? openTab(values ?? {}, item.partition, at) : {},
      };
    },
  },

  append_board_thought: {
    list: BOARD_KEY,
    change({ found }, { content }, at) {
      const { card: before, place } = readFoundCard(found);
      const text = String(content).trim() || refuse(400, 'invalid_content');
      const known = parseStoredDate(before.updatedAt)?.toISOString();
      const now = stampAfter(known, new Date(at).toISOString());
      const thought = { id: createUuid(), content: text, createdAt: now, updatedAt: now };
      const thoughts = [...(before.thoughts ?? []), thought];
      if (thoughts.length > MAX_THOUGHTS) refuse(409, 'too_many_thoughts');
      const card = stampBoardItem(before, { ...before, thoughts, updatedAt: now }, Date.parse(now));
      return { answer: answerCard(card), lists: { [BOARD_KEY]: [[place, card]] } };
    },
  },

  delete_board_item: {
    list: BOARD_KEY,
    change({ found }, _input, at) {
      const { card, place } = readFoundCard(found);
      // If the card was restored later than it is deleted, it would stay on the board.
      const restoredAt = new Date(card._boardSync?.restoredAt ?? 0).toISOString();
      const deletedAt = stampAfter(restoredAt, new Date(at).toISOString());
      return {
        answer: { deleted: true, id: card.id },
        // Every device builds its trash from the cards in the second list.
        lists: { [BOARD_KEY]: [[place, null]], [BOARD_RECOVERY_KEY]: [[FIRST, card]] },
        deletedAt: {
          [BOARD_KEY]: { [card.id]: deletedAt },
          [BOARD_RECOVERY_KEY]: { [card.id]: null },
        },
      };
    },
  },
};

/** Reads the found task. If an older version has stored it incompletely, a change stores it repaired. */
const readFound = (found: Started['found']) => ({
  place: found?.place ?? 0,
  task: readTasks([found?.record])[0] as Task,
});

const readFoundCard = (found: Started['found']) => ({
  place: found?.place ?? 0,
  card: readCards([found?.record])[0] as BoardItem,
});

/** Notes what was changed, as devices do, so that a merge keeps their own edits of the task. */
const noteChange = (before: Task, task: Task): Task =>
  followStamps([before], [task], () => undefined)[0] ?? task;

function moveTo(list: string, task: Task, place: number): Change {
  return {
    answer: { task },
    lists: { 'nefo-tasks': [[place, null]], [list]: [[FIRST, task]] },
    // An older device must neither bring the task back to the first list, nor remove it from the
    // second one.
    deletedAt: {
      'nefo-tasks': { [task.id]: String(task.updatedAt) },
      [list]: { [task.id]: null },
    },
  };
}

type NewTask = { text: string; dueDate?: string | null; subtasks?: NewTask[] };

function parseTask({ text, dueDate, subtasks, ...fields }: NewTask, parseLine: LineParser): object {
  const parsed = parseLine(text);
  return {
    ...fields,
    text: parsed.text,
    dueDate: dueDate === undefined ? parsed.date : dueDate,
    ...(subtasks && { subtasks: subtasks.map((subtask) => parseTask(subtask, parseLine)) }),
  };
}

/** The schema limits the texts of single tasks, but not the lines of an outline, so they are checked here. */
function checkLength({ text, subtasks = [] }: Task) {
  if (text.length > 5000 || subtasks.some((subtask) => subtask.text.length > 1000)) {
    refuse(400, 'invalid_text');
  }
  if (subtasks.length > MAX_SUBTASKS) refuse(400, 'too_many_subtasks');
}

/** Leaves out the times of the card's fields, which only devices need to merge it. */
function answerCard({ _boardSync, ...item }: BoardItem) {
  return { item };
}

/** Opens the tab of a new card if the board doesn't show it, or the user could not find the card. */
function openTab(stored: Record<string, StoredTabList | null>, tab: string, at: number) {
  const read = (key: string) => readStored<StoredTabList>(key, stored[key], []);
  const tabs = read('nefo-pasteboard-tabs');
  const archived = read('nefo-pasteboard-archived-tabs');
  const names = normalizeTabList(tabs);
  const archivedNames = normalizeTabList(archived);
  return {
    ...(!names.includes(tab) && {
      'nefo-pasteboard-tabs': stampPartitionList(tabs, [...names, tab], at),
    }),
    ...(archivedNames.includes(tab) && {
      'nefo-pasteboard-archived-tabs': stampPartitionList(
        archived,
        archivedNames.filter((name) => name !== tab),
        at,
      ),
    }),
  };
}
