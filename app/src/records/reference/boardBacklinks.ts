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
    const seen = new Set<string>();
    add(active, readActive);
    add(archived, readArchived);
    add(cancelled, readCancelled);
    last = keepUnchanged(last, index);
    return last;

    function add(tasks: readonly Task[], read: typeof readActive) {
      for (const task of tasks) {
        const id = String(task.id);
        if (seen.has(id)) continue;
        seen.add(id);
        for (const [boardId, backlink] of read(task)) {
          const found = index.get(boardId);
          if (found) found.push(backlink);
          else index.set(boardId, [backlink]);
        }
      }
    }
  };
}

const readActive = createReader(null);
const readArchived = createReader('completed');
const readCancelled = createReader('cancelled');

type Link = readonly [boardId: string, backlink: BoardBacklink];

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
      return boardIds.map((boardId) => [boardId, backlink]);
    }
  });
  // Few trees point at a card, and only those are searched for where they do.
  return (root: Task) => (getReferencedBoardItemIds(root).length ? read(root) : []);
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
