/*
 * Applies what the user types or ticks to the stored lists. Most edits first locate the record,
 * since it may have moved to another list or under another task, and then change it at the path
 * found. A record that is gone can be brought back from the version the editor opened. Text edits
 * meet in `saveText`, additions in `add`, and the callers turn the outcome into a boolean for the
 * editor, where only `failed` and some blank texts count as unsuccessful.
 */
import { addUndo } from '../../../hooks/useIsLatestUndo';
import { addSubtaskAtPath } from '../../../records/task/addSubtaskAtPath';
import { insertTasksFromText } from '../../../records/task/insertTasksFromText';
import type { Task, TaskId } from '../../../records/task/task';
import { applyEditedDueDate, applyEditedText } from '../../../records/task/taskEdits';
import { removeSubtask, toggleTaskDone } from '../../../records/task/taskTree';
import { findTaskInTreeByReference } from '../../../utils/taskIdentity';
import { withoutTask } from '../../changeTaskList';
import type { StoredTaskList } from '../../createStoredTaskLists';
import type { TaskOperations } from '../taskOperations';
import type { OperationContext } from './useTaskOperations';

/** Operations that store what the user types, and that tick and like archived tasks. */
export function createEditOperations({ lists, latest, undos, play }: OperationContext) {
  const { active, archive, locate, bringBack, takeBack, readTakenIds } = lists;
  return {
    addTasksFromText(text, page) {
      const options = { ...readTakenIds(), partition: page };
      let added: readonly Task[] = [];
      const isAdded = add(active, (stored) => {
        const result = insertTasksFromText(stored, text, options);
        // Returning null gives the list nothing to store, so `isAdded` becomes false.
        if (!result.ok) return null;
        // The new tasks stand at the front of the result, one for each new id. They are remembered
        // for taking them back.
        added = result.tasks.slice(0, result.ids.length);
        return result.tasks;
      });
      // Hides the `takeBack` of `lists` within this method. It removes the added tasks together,
      // and only if `withoutTask` gives a result for each of them; otherwise all stay.
      const takeBack = () =>
        added.every((task) => withoutTask(active.read(), task)) &&
        active.leave(added.map(({ id }) => id));
      return isAdded && takeBack;
    },

    addSubtask(task, text) {
      const options = { ...readTakenIds(), now: new Date().toISOString() };
      // A task that is in no list comes back first, without its cancel time, so that the step has
      // an owner to join.
      const place = locate([task.id]) ?? bringBack({ ...task, cancelledAt: undefined });
      if (!place) return false;
      // If the task has become a step of another one, the new step comes beside it.
      const [owner = task.id] = place.path;
      return add(place.list, (stored) => {
        const { tasks, added } = addSubtaskAtPath(stored, owner, [], text, options);
        return added ? tasks : null;
      });
    },

    takeBack,

    // Blank text is turned down here, so a task cannot be emptied by editing.
    saveTaskEdit: (id, edited, opened) =>
      edited.trim() !== '' && saveText([id], edited, opened) !== 'failed',

    // Blank text is let through, because `saveText` removes a step that was emptied.
    saveSubtaskEdit: (taskId, subtaskId, edited, opened) =>
      saveText([taskId, subtaskId], edited, opened) !== 'failed',

    saveArchivedTaskEdit(id, edited, isBlur, opened) {
      // Blank text leaves the archived task as it was and still counts as success.
      if (!edited.trim()) return true;
      const saved = saveText([id], edited, opened);
      // Leaving the field saves silently; the sound is kept for an edit that was confirmed in
      // another way and changed something.
      if (saved === 'saved' && !isBlur) play('click');
      return saved !== 'failed';
    },

    saveArchivedSubtaskEdit(taskId, subtaskId, edited, isBlur, opened) {
      const saved = saveText([taskId, subtaskId], edited, opened);
      if (saved === 'saved' && !isBlur) play('click');
      return saved !== 'failed';
    },

    saveDueDateEdit(id, edited, opened) {
      const place = locate([id]);
      // If the task is not found, `saved` is undefined and the method returns true.
      const saved = place?.list.changeAt(place.path, (task) =>
        applyEditedDueDate(task, edited, opened),
      );
      if (saved === 'saved') play('click');
      return saved !== 'failed';
    },

    toggleArchivedSubtask(taskId, subtaskId) {
      const place = locate([taskId, subtaskId]);
      if (place?.list.changeAt(place.path, toggleTaskDone) === 'saved') play('click');
    },

    toggleFavorite(id) {
      // Set inside the change, so that the points follow the stored record and not the row that
      // was clicked.
      let liked = false;
      const saved = archive.changeAt([id], (task) => {
        liked = !task.liked;
        return { ...task, liked };
      });
      if (saved !== 'saved') return;
      const { addXP, xpMultiplier = 1 } = latest.current;
      play('click');
      // Liking and unliking cancel out: with a multiplier of 2 they give 10 and -10 points.
      addXP?.(Math.round((liked ? 5 : -5) * xpMultiplier));
    },
  } satisfies Partial<TaskOperations>;

  /**
   * Stores an edited text. A step whose text was emptied is removed. A record that another window deleted while the
   * user was editing it here comes back.
   */
  function saveText(path: readonly TaskId[], edited: string, opened?: Task) {
    const place = locate(path);
    if (!place) {
      // `refused` means that there was nothing to store. Callers test only for `failed`, so they
      // treat it as success.
      if (!opened || !edited.trim()) return 'refused';
      return bringBack(applyEditedText(opened, edited), path.slice(0, -1)) ? 'saved' : 'failed';
    }
    // Taken from the place found, not from the given path, because the record may have moved since
    // the editor opened.
    const parents = place.path.slice(0, -1);
    const id = place.path.at(-1);
    // For the path [3, 8], blank text removes step 8 from task 3. For [3] there is no parent, so
    // even blank text goes to `applyEditedText`.
    return edited.trim() || id === undefined || !parents.length
      ? place.list.changeAt(place.path, (task) => applyEditedText(task, edited, opened))
      : removeStep(place.list, parents, id);
  }

  function removeStep(list: StoredTaskList, parents: readonly TaskId[], id: TaskId) {
    // Read before the removal, as the step can no longer be found afterwards and undo needs the
    // whole record.
    const step = findTaskInTreeByReference(list.read(), id);
    const removed = list.changeAt(parents, (task, now) => removeSubtask(task, id, now));
    // Stored with its parents, so that undo can put the step back under them. A removal that was
    // not saved leaves no entry.
    if (step && removed === 'saved') undos.current = addUndo(undos.current, { step, parents });
    return removed;
  }

  function add(list: StoredTaskList, insert: (stored: readonly Task[]) => readonly Task[] | null) {
    const isAdded = list.change(insert) === 'saved';
    if (isAdded) play('click');
    return isAdded;
  }
}
