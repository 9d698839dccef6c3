/*
 * Finds the records connected with a task or a card, as data for the related list. There is one
 * function for each pairing of task and card, and each joins the links that go out with those that
 * come in. Tasks then pass through `groupByParent`, cards through `uniqueById`, so a record linked
 * both ways appears once. Ids are compared as strings throughout.
 */
import { type BoardItem, type BoardItemId, cardsById } from '../../records/card/boardItem';
import {
  type BoardBacklink,
  type BoardBacklinkIndex,
  getBacklinkState,
} from '../../records/reference/boardBacklinks';
import {
  findTaskByAnyId,
  getBoardItemBacklinks,
  getBoardItemsLinkingTask,
  getItemBoardLinks,
  getItemTaskLinks,
  getReferencedBoardItemIds,
  getTaskBacklinks,
} from '../../records/reference/referenceGraph';
import { isOtherLocalAddress } from '../../records/reference/referenceLinks';
import type { ReferenceTask } from '../../records/reference/referenceTasks';
import { findReferences } from '../../records/reference/referenceText';
import type { Task } from '../../records/task/task';
import { flattenTasks, idEquals } from '../../utils/taskIdentity';

/** A task with its sub-tasks, as far as they are related. */
export type RelatedGroup = readonly [BoardBacklink, ...BoardBacklink[]];

/**
 * A related card. If it was deleted, `label` is the text of the link to it, and `holder` the task
 * or step with this link.
 */
export type RelatedCard = { id: BoardItemId; card?: BoardItem; label?: string; holder?: Task };

export function getTasksRelatedToTask(task: Task, tasks: readonly ReferenceTask[]): RelatedGroup[] {
  return groupByParent(getTaskBacklinks(task, tasks).map(toBacklink));
}

export function getTasksRelatedToCard(
  id: BoardItemId,
  cards: readonly BoardItem[],
  tasks: readonly ReferenceTask[],
  backlinks: BoardBacklinkIndex,
): RelatedGroup[] {
  const card = cardsById(cards).get(String(id));
  const taskIds = card ? getItemTaskLinks(card) : [];
  // A link to a task that cannot be found adds nothing here, whereas `getCardsRelatedToTask` keeps
  // deleted cards so that their links can be repaired.
  const linked = taskIds.flatMap((taskId) => findTaskByAnyId(tasks, taskId) ?? []);
  // The entries of the index come last on purpose: if a task is in both halves, `groupByParent`
  // keeps the one from the index.
  return groupByParent([...linked.map(toBacklink), ...(backlinks.get(String(id)) ?? [])]);
}

export function getCardsRelatedToTask(task: Task, cards: readonly BoardItem[]): RelatedCard[] {
  const linked = getReferencedBoardItemIds(task).flatMap((id): RelatedCard[] => {
    const card = cardsById(cards).get(id);
    if (card) return [{ id, card }];
    const link = findLink(task, id);
    // An address of another local program can look like a link to a card. It is dropped, or it
    // would be shown as a deleted card. If no link is found, spreading undefined adds nothing and
    // only the id remains.
    return link && isOtherLocalAddress(link.address) ? [] : [{ ...link, id }];
  });
  return uniqueById([...linked, ...getBoardItemsLinkingTask(cards, task).map(toRelatedCard)]);
}

export function getCardsRelatedToCard(id: BoardItemId, cards: readonly BoardItem[]): RelatedCard[] {
  const card = cardsById(cards).get(String(id));
  const cardIds = card ? getItemBoardLinks(card) : [];
  const linked = cardIds.flatMap((cardId) => cardsById(cards).get(cardId) ?? []);
  // A card that links to itself is not listed as related to itself.
  const others = [...linked, ...getBoardItemBacklinks(cards, id)].filter(
    (other) => !idEquals(other.id, id),
  );
  return uniqueById(others.map(toRelatedCard));
}

const toRelatedCard = (card: BoardItem): RelatedCard => ({ id: card.id, card });

function toBacklink(task: ReferenceTask): BoardBacklink {
  const isArchived = Boolean(task.referenceArchived || task.archivedAt);
  // A cancelled task counts as cancelled even if it is archived too. One that is only archived
  // gets "completed" here, and any stored state makes the entry read-only.
  const storedState = task.cancelledAt ? 'cancelled' : isArchived ? 'completed' : null;
  const state = getBacklinkState(task, storedState);
  // These entries are whole tasks, so the path is empty and the parent is the task itself.
  return { task, state, editable: !storedState, storedState, parentId: task.id, path: [] };
}

/** Groups the entries by task. Of two entries for the same record, the later one counts. */
function groupByParent(entries: readonly BoardBacklink[]): RelatedGroup[] {
  // The key of step 11 in task 1 is `["1","11"]`, and the quotes keep ids apart that contain a
  // separator. A map keeps the place of the first entry with a key but the value of the last, so
  // replacing an entry does not move it.
  const unique = new Map(
    entries.map((entry) => [JSON.stringify([entry.parentId, ...entry.path].map(String)), entry]),
  );
  const groups = new Map<string, [BoardBacklink, ...BoardBacklink[]]>();
  for (const entry of unique.values()) {
    const group = groups.get(String(entry.parentId));
    if (group) group.push(entry);
    else groups.set(String(entry.parentId), [entry]);
  }
  return [...groups.values()];
}

/**
 * Returns the first link to the card, searching the task and its sub-tasks, together with the
 * record whose text contains it.
 */
function findLink(task: Task, cardId: string) {
  return flattenTasks([task])
    .flatMap((holder) => findReferences(holder.text).map((link) => ({ ...link, holder })))
    .find(({ kind, id }) => kind === 'board' && id === cardId);
}

/**
 * Keeps the last record for each id, at the place where that id first came up.
 */
function uniqueById(cards: readonly RelatedCard[]): RelatedCard[] {
  return [...new Map(cards.map((related) => [String(related.id), related])).values()];
}
