import { perObject } from '../perObject';
import type { Task, TaskId } from '../task/task';
import { asTaskList } from '../task/task';
import { getReferencedBoardItemIds } from './referenceGraph';

/**
 * The list in which a task is stored: the archive, the cancelled tasks or, for null, the active tasks.
 */
export type StoredState = 'completed' | 'cancelled' | null;

/** A task or step that links to a card. */
export type BoardBacklink = {
  task: Task;
  state: 'active' | 'completed' | 'archived' | 'cancelled';
  editable: boolean;
  storedState: StoredState;
  /** The id of the task, and the ids that lead from it down to the step. */
  parentId: TaskId;
  path: readonly TaskId[];
};

/** The backlinks by the card's id as a text. */
export type BoardBacklinkIndex = ReadonlyMap<string, readonly BoardBacklink[]>;

/**
 * Creates a function that indexes the backlinks. It remembers its last result: the backlinks of cards
 * that a change doesn't concern stay the same objects, so that these cards aren't rendered again.
 */
export function createBoardBacklinkIndexer() {
  let last: BoardBacklinkIndex = new Map();

  return (active: readonly Task[], archived: readonly Task[], cancelled: readonly Task[]) => {
    const index = new Map<string, BoardBacklink[]>();
    const lists = [active, archived, cancelled];
    const links = [readActive(active), readArchived(archived), readCancelled(cancelled)];
    for (const [at, found] of links.entries()) {
      for (const { root, boardId, backlink } of found) {
        // If several lists hold a task, the first one counts.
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
  // Only a few tasks link to cards, and a change replaces only one of the three lists.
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
