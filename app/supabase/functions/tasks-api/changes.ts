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
import { getTaskDisplayCreatedAt } from '../../../src/records/task/creationTime';
import { readTasks } from '../../../src/records/task/readTask';
import type { Task } from '../../../src/records/task/task';
import { addLifecycleEvent } from '../../../src/records/task/taskLifecycle';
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

/** What the database knows when a change begins. */
export type Started = {
  version: string;
  /** When the id was used before: the answer, unless it was another request. Then nothing else is told. */
  known?: { answer: object | null };
  found: { place: number; record: unknown } | null;
  /** By list, when a record with this id was deleted from it. */
  deletedAt: Record<string, string> | null;
  /** Of the whole list, in which the first task has the lowest order. */
  last: { count: number; firstOrder?: number | null };
  values: Record<string, StoredTabList | null> | null;
};

/** A place in a list, and the record that it gets, or null where one leaves it. */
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
    // The new ones stand before the first task, which is all that is known here of the list.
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
    const { task } = applyUpdateTask([before], before.id, body, at, createUuid);
    const count = task.subtasks?.length ?? 0;
    if (count > MAX_SUBTASKS && count > (before.subtasks?.length ?? 0)) {
      refuse(400, 'too_many_subtasks');
    }
    return { answer: { task }, lists: { 'nefo-tasks': [[place, task]] } };
  },
};

/** By tool: which list it changes, and how. The list itself is too long to be read for it. */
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
      return moveTo('nefo-archived-tasks', task, place);
    },
  },

  delete_task: {
    list: 'nefo-tasks',
    change({ found, deletedAt }, _input, at) {
      const { task: before, place } = readFound(found);
      const now = new Date(at).toISOString();
      const createdAt = getTaskDisplayCreatedAt(before) ?? before.createdAt;
      const task = addLifecycleEvent({ ...before, createdAt, cancelledAt: now }, 'cancelled', now);
      const updatedAt = stampAfter(
        deletedAt?.['nefo-cancelled-tasks'],
        stampAfter(before.updatedAt, now),
      );
      const moved = moveTo('nefo-cancelled-tasks', { ...task, updatedAt }, place);
      // A client's list may hold it still.
      return { ...moved, answer: { task: { ...task, updatedAt, deleted: true } } };
    },
  },

  set_archived_task_liked: {
    list: 'nefo-archived-tasks',
    change({ found }, { liked }, at) {
      const { task: before, place } = readFound(found);
      const updatedAt = stampAfter(before.updatedAt, new Date(at).toISOString());
      const task = { ...before, liked: liked === true, updatedAt };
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
      // A card that was restored later than it was deleted would stay.
      const restoredAt = new Date(card._boardSync?.restoredAt ?? 0).toISOString();
      const deletedAt = stampAfter(restoredAt, new Date(at).toISOString());
      return {
        answer: { deleted: true, id: card.id },
        // From these cards every device builds its trash.
        lists: { [BOARD_KEY]: [[place, null]], [BOARD_RECOVERY_KEY]: [[FIRST, card]] },
        deletedAt: {
          [BOARD_KEY]: { [card.id]: deletedAt },
          [BOARD_RECOVERY_KEY]: { [card.id]: null },
        },
      };
    },
  },
};

/** Whatever an older version has left in the record: a change stores it repaired. */
const readFound = (found: Started['found']) => ({
  place: found?.place ?? 0,
  task: readTasks([found?.record])[0] as Task,
});

const readFoundCard = (found: Started['found']) => ({
  place: found?.place ?? 0,
  card: readCards([found?.record])[0] as BoardItem,
});

function moveTo(list: string, task: Task, place: number): Change {
  return {
    answer: { task },
    lists: { 'nefo-tasks': [[place, null]], [list]: [[FIRST, task]] },
    // An older device must not bring it back to the list, nor lose it from the other one.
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

/** Lines of an outline are as long as they are. */
function checkLength({ text, subtasks = [] }: Task) {
  if (text.length > 5000 || subtasks.some((subtask) => subtask.text.length > 1000)) {
    refuse(400, 'invalid_text');
  }
  if (subtasks.length > MAX_SUBTASKS) refuse(400, 'too_many_subtasks');
}

/** How a card's parts are merged is the devices' own business. */
function answerCard({ _boardSync, ...item }: BoardItem) {
  return { item };
}

/** A card must not vanish in a tab that the board does not show. */
function openTab(stored: Record<string, StoredTabList | null>, tab: string, at: number) {
  const read = (key: string) => readStored<StoredTabList>(key, stored[key], []);
  const tabs = read('nefo-pasteboard-tabs');
  const archived = read('nefo-pasteboard-archived-tabs');
  const [names, archivedNames] = [normalizeTabList(tabs), normalizeTabList(archived)];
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
