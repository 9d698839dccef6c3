import { type BoardItem, getItemThoughts } from '../../../src/records/card/boardItem';
import { getBoardItemTitle } from '../../../src/records/card/boardItemTitle';
import { getItemPartition } from '../../../src/records/card/itemPartition';
import { getCardLink } from '../../../src/records/card/linkFacts';
import { getCycleDay, getCyclePhase } from '../../../src/records/cycle/cyclePhase';
import { readCycleSettings } from '../../../src/records/cycle/cycleSettings';
import { asTaskList, type Task, type TaskListKey } from '../../../src/records/task/task';
import { getTaskPartition } from '../../../src/records/task/taskPartition';
import { dateOnlyFromDate, isDateOnlyString, parseStoredDate } from '../../../src/utils/dateUtils';

/** A card whose longest texts may have been shortened. */
export type FoundCard = BoardItem & { contentTruncated?: boolean; detailsTruncated?: boolean };

/** The storage keys of the task lists, by the names that other programs use. */
export const TASK_LISTS = {
  active: 'nefo-tasks',
  archived: 'nefo-archived-tasks',
  cancelled: 'nefo-cancelled-tasks',
} satisfies Record<string, TaskListKey>;

export type ListChoice = {
  source?: keyof typeof TASK_LISTS;
  includeArchived?: boolean;
  includeCancelled?: boolean;
};

export const chooseTaskLists = ({
  source = 'active',
  includeArchived,
  includeCancelled,
}: ListChoice): TaskListKey[] => [
  TASK_LISTS[source],
  ...(includeArchived ? [TASK_LISTS.archived] : []),
  ...(includeCancelled ? [TASK_LISTS.cancelled] : []),
];

const SOURCES = {
  'nefo-tasks': 'active',
  'nefo-archived-tasks': 'archived',
  'nefo-cancelled-tasks': 'cancelled',
} satisfies Record<TaskListKey, string>;

/** Writes a task in one form with all its fields, whichever version of the application has stored it. */
export function describeTask(task: Task, list: TaskListKey) {
  const done = isDone(task);
  return {
    ...describeStep(task),
    partition: getTaskPartition(task),
    order: task.order,
    subtasks: asTaskList(task.subtasks).map(describeStep),
    source: done && list === 'nefo-tasks' ? 'completed' : SOURCES[list],
    liked: task.liked === true,
    archivedAt: task.archivedAt ?? null,
    cancelledAt: task.cancelledAt ?? null,
  };
}

/**
 * Writes a card for other programs. `updatedAt` stays null if the card has none: with any other
 * time, a later change of the card would be refused.
 */
export function describeCard(card: FoundCard) {
  const { id, content, type, createdAt = null, updatedAt = null } = card;
  return {
    id,
    type,
    title: getBoardItemTitle(card, ''),
    content,
    url: getCardLink(type === 'text' ? String(content) : ''),
    tab: getItemPartition(card) ?? null,
    pinned: card.pinned === true,
    thoughts: getItemThoughts(card).map(({ id, content, createdAt, updatedAt }) => ({
      id,
      content,
      createdAt,
      updatedAt,
    })),
    createdAt,
    updatedAt,
    ...(card.contentTruncated && { contentTruncated: true }),
    ...(card.detailsTruncated && { detailsTruncated: true }),
  };
}

/** The open tasks that are due today, and those that were due before. Days are those of UTC. */
export function splitDueTasks(tasks: readonly Task[], today: string) {
  const open = tasks
    .filter((task) => !isDone(task))
    .map((task) => ({ task, day: readUtcDay(task.dueDate) }));
  const describe = (isWanted: (day: string) => boolean) =>
    open.filter(({ day }) => isWanted(day)).map(({ task }) => describeTask(task, 'nefo-tasks'));
  return {
    tasks: describe((day) => day === today),
    overdueTasks: describe((day) => day !== '' && day < today),
  };
}

/** Null if no cycle is known. */
export function describeCycle(stored: unknown, today: string) {
  const cycle = readCycleSettings(stored);
  const day = getCycleDay(cycle?.startDate, today);
  return cycle && day ? { day, phase: getCyclePhase(day, cycle) } : null;
}

const describeStep = (task: Task) => ({
  id: task.id,
  text: task.text,
  done: isDone(task),
  dueDate: task.dueDate ?? null,
  createdAt: task.createdAt ?? null,
  updatedAt: task.updatedAt ?? null,
});

/** Other programs may have stored the text "true". */
const isDone = ({ done }: Task) => String(done) === 'true';

function readUtcDay(dueDate: unknown): string {
  const date = parseStoredDate(dueDate);
  if (!date || isDateOnlyString(dueDate)) return date ? String(dueDate).trim() : '';
  // Older records write a day with slashes, which is read as midnight in this time zone.
  return String(dueDate).includes('T') ? date.toISOString().slice(0, 10) : dateOnlyFromDate(date);
}
