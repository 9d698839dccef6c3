import { flattenTasks, idEquals, taskIdentityKeys } from '../../utils/taskIdentity';
import { type BoardItem, type BoardItemId, getItemThoughts } from '../card/boardItem';
import { perObject } from '../perObject';
import { asTaskList, type Task, type TaskId } from '../task/task';
import { parseReferenceUrl, type ReferenceTarget } from './referenceLinks';
import { extractLinks, findReferences, hasLink } from './referenceText';

export const getItemBoardLinks = (item: BoardItem): string[] => [...readItem(item).board];

export const getItemTaskLinks = (item: BoardItem): string[] => [...readItem(item).task];

/** The ids of the cards to which a task or one of its steps links. */
export const getReferencedBoardItemIds = (task: Task): string[] => [...readTask(task).board];

/** The other cards that link to a card. */
export function getBoardItemBacklinks(items: readonly BoardItem[], id: BoardItemId): BoardItem[] {
  const linking = itemsByBoardLink(items).get(String(id)) ?? [];
  return uniqueById(linking).filter((item) => !idEquals(item.id, id));
}

/** The cards that link to a task or one of its steps. */
export function getBoardItemsLinkingTask(items: readonly BoardItem[], task: Task): BoardItem[] {
  return inListOrder(items, lookUp(itemsByTaskLink(items), treeIds(task)));
}

/** The task that has this id now, had it before, or has a step with it. */
export function findTaskByAnyId(tasks: readonly Task[], id: TaskId): Task | undefined {
  return tasksByAnyId(tasks).get(String(id));
}

/** The tasks to which this task links, and those that link to it. */
export function getTaskBacklinks(task: Task, tasks: readonly Task[]): Task[] {
  const ids = treeIds(task);
  const targets = [...readTask(task).task].flatMap((id) => findTaskByAnyId(tasks, id) ?? []);
  const sources = lookUp(tasksByTaskLink(tasks), ids);
  return inListOrder(tasks, [...targets, ...sources]).filter(
    (other) => !treeIds(other).some((id) => ids.includes(id)),
  );
}

/** How many tasks, steps and other cards would have a broken link if these cards were deleted. */
export function countRecordsLinkingTo(
  ids: readonly BoardItemId[],
  tasks: readonly Task[],
  items: readonly BoardItem[],
): number {
  const wanted = new Set(ids.map(String));
  const linkingTrees = new Set(lookUp(tasksByBoardLink(asTaskList(tasks)), [...wanted]));
  const linkingTasks = flattenTasks([...linkingTrees]).filter(
    ({ text, boardItemIds }) =>
      findCardIds(text).some((id) => wanted.has(id)) ||
      boardItemIds?.some((id) => wanted.has(String(id))),
  );
  const linkingItems = items.filter(
    (item) => !wanted.has(String(item.id)) && readCardIds(item).some((id) => wanted.has(id)),
  );
  return linkingTasks.length + linkingItems.length;
}

const findCardIds = (text: unknown): string[] =>
  findReferences(text).flatMap(({ kind, id }) => (kind === 'board' ? id : []));

const readCardIds = perObject((item: BoardItem): readonly string[] =>
  [item, ...getItemThoughts(item)].flatMap(({ content }) => findCardIds(content)),
);

type TaskWithNotes = Task & { notes?: unknown };

type Links = Record<ReferenceTarget['kind'], Set<string>>;

const readItem = perObject((item: BoardItem) => {
  const links = createLinks();
  for (const address of extractItemLinks(item)) {
    const target = parseReferenceUrl(address);
    if (target) links[target.kind].add(target.sourceId);
  }
  return links;
});

/** The addresses in a card's text and thoughts that are shown as links. */
export function extractItemLinks(item: BoardItem | null | undefined): string[] {
  if (!item) return [];
  const thoughts = getItemThoughts(item).map(({ content }) => content);
  return [...(item.type === 'image' ? [] : [item.content]), ...thoughts].flatMap(extractLinks);
}

/** The links of a task and its steps. */
function readTask(task: Task): Links {
  // Most tasks have no links. This check is much faster than reading and remembering them.
  return pointsSomewhere(task) ? readTree(task) : NO_LINKS;
}

function pointsSomewhere({ text, notes, boardItemIds, subtasks }: TaskWithNotes): boolean {
  return (
    hasLink(text) ||
    hasLink(notes) ||
    Boolean(boardItemIds?.length) ||
    asTaskList(subtasks).some(pointsSomewhere)
  );
}

const readTree = perObject((root: Task) => {
  const links = createLinks();
  for (const task of flattenTasks<TaskWithNotes>([root])) {
    for (const id of task.boardItemIds ?? []) links.board.add(String(id));
    for (const { kind, id } of findReferences(task.text)) links[kind].add(id);
    for (const { kind, id } of findReferences(task.notes)) if (kind === 'task') links.task.add(id);
  }
  return links;
});

function createLinks(): Links {
  return { board: new Set(), task: new Set() };
}

const NO_LINKS = createLinks();

const itemsByBoardLink = indexBy((item: BoardItem) => readItem(item).board);
const itemsByTaskLink = indexBy((item: BoardItem) => readItem(item).task);
const tasksByBoardLink = indexBy((task: Task) => readTask(task).board);
const tasksByTaskLink = indexBy((task: Task) => readTask(task).task);

const tasksByAnyId = perObject((tasks: readonly Task[]) => {
  const index = new Map<string, Task>();
  // In reverse order, so that the first of two tasks with the same id counts.
  for (const task of asTaskList(tasks).toReversed()) {
    for (const id of treeIds(task)) index.set(id, task);
  }
  return index;
});

const treeIds = perObject((task: Task): string[] => {
  const ids = taskIdentityKeys(task);
  const subtasks = asTaskList(task.subtasks);
  return subtasks.length ? ids.concat(...subtasks.map(treeIds)) : ids;
});

/**
 * The index is built only once for each list, so that a screen can look up every record that it shows.
 */
function indexBy<Item extends object>(keysOf: (item: Item) => Iterable<string>) {
  return perObject((items: readonly Item[]) => {
    const index = new Map<string, Item[]>();
    for (const item of items) {
      for (const key of item ? keysOf(item) : []) {
        const found = index.get(key);
        if (found) found.push(item);
        else index.set(key, [item]);
      }
    }
    return index;
  });
}

function lookUp<Item>(index: ReadonlyMap<string, Item[]>, keys: readonly string[]): Item[] {
  return keys.flatMap((key) => index.get(key) ?? []);
}

function inListOrder<Item extends { id: TaskId }>(
  items: readonly Item[],
  chosen: readonly Item[],
): Item[] {
  const wanted = new Set(chosen);
  return wanted.size ? uniqueById(items.filter((item) => wanted.has(item))) : [];
}

function uniqueById<Item extends { id: TaskId }>(items: readonly Item[]): Item[] {
  const seen = new Set<string>();
  return items.filter(({ id }) => !seen.has(String(id)) && seen.add(String(id)));
}
