/*
 * Moves tasks between pages, reorders them and their subtasks, and turns tasks into subtasks and
 * back. Positions are looked up in the rendered lists, while the write goes by id to the stored
 * list. Page and order changes end in `confirm`, level changes in `moveLevel`, and both play a
 * click only after success.
 */
import { moveOnPage, moveSubtask } from '../../../records/task/moveInList';
import { getRandomStickyStyle } from '../../../records/task/stickyStyle';
import type { Task } from '../../../records/task/task';
import { getTaskPartition, getTasksInPartition } from '../../../records/task/taskPartition';
import { reportLocalFailure } from '../../../storage/reportLocalFailure';
import { idEquals } from '../../../utils/taskIdentity';
import { applyTaskLevelMove } from '../../applyTaskLevelMove';
import { createStoredTaskLists, type TaskListSetters } from '../../createStoredTaskLists';
import type { TaskMoves } from '../taskOperations';

/**
 * The time and the setter are left out because `moveLevel` supplies them.
 */
type LevelMove = Omit<Parameters<typeof applyTaskLevelMove>[0], 'now' | 'setTasks'>;

type ShownLists = TaskListSetters & {
  tasks: readonly Task[];
  playSound: (name: 'click') => void;
};

export function createMoveOperations(shownLists: ShownLists): TaskMoves {
  const { active, archive, cancelled } = createStoredTaskLists(shownLists);

  return {
    moveTaskToPage(id, page) {
      const task = active.find(id);
      // A task that is gone, the page 'all' or the page that the task is on already leads to no
      // write and no sound.
      if (!task || page === 'all' || getTaskPartition(task) === page) return;
      confirm(active.changeAt([id], (task) => ({ ...task, partition: page })));
    },

    reorderVisibleTasks(page, fromIndex, toIndex) {
      // The indexes count the tasks that the user saw. The stored list may have changed since, so
      // the tasks are looked up there by id.
      const shown = getTasksInPartition(shownLists.tasks, page);
      // With A, B, C shown, 0 and 2 give A and C. An index outside the list gives `undefined`,
      // which ends the move below.
      const [task, target] = [shown[fromIndex], shown[toIndex]];
      if (!task || !target || task === target) return;
      const now = new Date().toISOString();
      confirm(active.change((stored) => moveOnPage(stored, page, task.id, target.id, now)));
    },

    reorderSubtasks(taskId, fromIndex, toIndex) {
      // A missing task or one without subtasks gives an empty list, so nothing is moved.
      const shown = shownLists.tasks.find(({ id }) => idEquals(id, taskId))?.subtasks ?? [];
      const [subtask, target] = [shown[fromIndex], shown[toIndex]];
      if (!subtask || !target || subtask === target) return;
      confirm(
        active.changeAt([taskId], (task, now) => moveSubtask(task, subtask.id, target.id, now)),
      );
    },

    demoteTask: (task, parent, targetSubIndex) =>
      moveLevel({
        direction: 'demote',
        parentId: parent.id,
        sourceId: task.id,
        targetSubIndex,
        expectedSource: task,
        expectedParent: parent,
      }),

    promoteSubtask: (parent, subtask, targetId) =>
      moveLevel({
        direction: 'promote',
        parentId: parent.id,
        sourceId: subtask.id,
        targetId,
        defaults: getRandomStickyStyle(true),
        expectedSource: subtask,
        expectedParent: parent,
      }),
  };

  function confirm(outcome: ReturnType<typeof active.change>) {
    // Other outcomes stay silent here, whereas `moveLevel` reports its failures.
    if (outcome === 'saved') shownLists.playSound('click');
  }

  function moveLevel(move: LevelMove) {
    // Both other lists are read at the time of the move, not when the operations were created.
    const result = applyTaskLevelMove({
      ...move,
      now: new Date().toISOString(),
      reservedCollections: [archive.read(), cancelled.read()],
      setTasks: active.update,
    });
    if (result.ok) shownLists.playSound('click');
    else reportLocalFailure(result.reason);
  }
}
