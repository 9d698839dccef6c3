import { perObject } from '../perObject';
import type { Task, TaskId } from '../task/task';
import { asTaskList } from '../task/task';
import { getReferencedBoardItemIds } from './referenceGraph';

/** The list that holds a task: the archive, the cancelled tasks or, for null, the active ones. */
export type StoredState = 'completed' | 'cancelled' | null;

/** A task or sub-task that points at a card. */
export type BoardBacklink = {
  task: Task;
  state: 'active' | 'completed' | 'archived' | 'cancelled';
  editable: boolean;
  storedState: StoredState;
  /** The top-level task, and the ids that lead from it down to a sub-task. */
  parentId: TaskId;
  path: readonly TaskId[];
};

/** By the card's id as a text. */
export type BoardBacklinkIndex = ReadonlyMap<string, readonly BoardBacklink[]>;

/**
 * The indexer remembers its last answer. What a change did not concern stays the same object, so
 * that no other card is drawn again.
 */
export function createBoardBacklinkIndexer() {
  let last: BoardBacklinkIndex = new Map();

  return (active: readonly Task[], archived: readonly Task[], cancelled: readonly Task[]) => {
    const index = new Map<string, BoardBacklink[]>();
    const lists = [active, archived, cancelled];
    const links = [readActive(active), readArchived(archived), readCancelled(cancelled)];
    for (const [at, found] of links.entries()) {
      for (const { root, boardId, backlink } of found) {
        // A task that stands twice counts where it comes first.
        const id = String(root.id);
        const first = lists.slice(0, at + 1).find((list) => firstById(list).has(id)) ?? [];
        if (firstById(first).get(id) !== root) continue;
        const others = index.get(boardId);
        if (others) others.push(backlink);
        else index.set(boardId, [backlink]);
      }
    }
    last = keepUnchanged(last, index);
    return last;
  };
}

const firstById = perObject(
  (tasks: readonly Task[]) =>
    new Map(tasks.toReversed().map((task) => [String(task.id), task] as const)),
);

const readActive = createReader(null);
const readArchived = createReader('completed');
const readCancelled = createReader('cancelled');

type Link = { root: Task; boardId: string; backlink: BoardBacklink };

function createReader(storedState: StoredState) {
  const read = perObject((root: Task): Link[] => {
    return [...linkTo(getReferencedBoardItemIds(root), root, []), ...linkSubtasks(root, [])];

    function linkSubtasks({ subtasks }: Task, path: readonly TaskId[]): Link[] {
      return asTaskList(subtasks).flatMap((subtask) => {
        if (subtask.id == null) return [];
        const ownPath = [...path, subtask.id];
        const ownIds = getReferencedBoardItemIds({ ...subtask, subtasks: [] });
        return [...linkTo(ownIds, subtask, ownPath), ...linkSubtasks(subtask, ownPath)];
      });
    }

    function linkTo(boardIds: readonly string[], task: Task, path: readonly TaskId[]): Link[] {
      const isPutAway = storedState && !path.length;
      const backlink: BoardBacklink = {
        task,
        state: getBacklinkState(task, isPutAway ? storedState : null),
        editable: !isPutAway,
        storedState,
        parentId: root.id,
        path,
      };
      return boardIds.map((boardId) => ({ root, boardId, backlink }));
    }
  });
  // Few trees point at a card, and a change leaves two of the three lists as they are.
  return perObject((tasks: readonly Task[]) =>
    tasks.flatMap((root) => (getReferencedBoardItemIds(root).length ? read(root) : [])),
  );
}

export function getBacklinkState({ done }: Task, storedState: StoredState): BoardBacklink['state'] {
  if (storedState) return storedState === 'completed' ? 'archived' : 'cancelled';
  return done === true ? 'completed' : 'active';
}

function keepUnchanged(
  former: BoardBacklinkIndex,
  index: Map<string, readonly BoardBacklink[]>,
): BoardBacklinkIndex {
  let isSame = former.size === index.size;
  for (const [boardId, backlinks] of index) {
    const before = former.get(boardId);
    if (before?.length === backlinks.length && before.every((old, at) => old === backlinks[at])) {
      index.set(boardId, before);
    } else {
      isSame = false;
    }
  }
  return isSame ? former : index;
}
