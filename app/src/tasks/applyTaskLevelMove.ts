import {
  moveTaskLevel,
  type TaskLevelMove,
  type TaskLevelResult,
} from '../records/task/taskLevels';
import * as tombstones from '../storage/tombstones';
import { stampAfter } from '../utils/stampAfter';
import { flattenTasks, idEquals } from '../utils/taskIdentity';
import type { SetTaskList } from './changeTaskList';

/** Moves a task into another one or out of it, in the list as it is stored now. */
export function applyTaskLevelMove(
  { setTasks, ...move }: TaskLevelMove & { setTasks: SetTaskList },
  {
    addTombstones,
    removeTombstones,
  }: Pick<typeof tombstones, 'addTombstones' | 'removeTombstones'> = tombstones,
): TaskLevelResult | { ok: false; reason: 'save_failed' } {
  try {
    let result = null as TaskLevelResult | null;
    let { now } = move;
    const isDemote = move.direction === 'demote';
    const isSaved = setTasks(
      (stored) => {
        // The move must be later than the last change of both records, or a merge would undo it.
        for (const { id, updatedAt } of flattenTasks(stored)) {
          const isPart = idEquals(id, move.sourceId) || idEquals(id, move.parentId);
          if (isPart) now = stampAfter(updatedAt, now);
        }
        result = moveTaskLevel(stored, { ...move, now });
        // A merge compares only tasks, not sub-tasks. A demoted task is marked as deleted, so that a merge does not
        // bring it back as a task. If there is no room for the mark, nothing is moved.
        if (result.ok && isDemote) addTombstones('nefo-tasks', [result.sourceId], now);
        return result.tasks;
      },
      { notifyError: false },
    );
    // The mark also goes if the demoted task stays where it is.
    if (result?.ok && isSaved !== isDemote) removeTombstones('nefo-tasks', [result.sourceId]);
    if (!isSaved || !result) return { ok: false, reason: 'save_failed' };
    return result;
  } catch {
    return { ok: false, reason: 'save_failed' };
  }
}
