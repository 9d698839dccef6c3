import { followStamps } from '../../app/src/records/task/followStamps';
import type { Task, TaskListKey } from '../../app/src/records/task/task';
import { toggleTaskDone } from '../../app/src/records/task/taskTree';
import { parseShared } from '../../app/src/storage/parsedText';
import { readText } from '../../app/src/storage/storedText';
import { writeStorageList } from '../../app/src/storage/writeStorageList';
import { createArchiveOperations } from '../../app/src/tasks/braindump/operations/createArchiveOperations';
import { createEditOperations } from '../../app/src/tasks/braindump/operations/createEditOperations';
import { createMoveOperations } from '../../app/src/tasks/braindump/operations/createMoveOperations';
import type { OperationContext } from '../../app/src/tasks/braindump/operations/useTaskOperations';
import type { SetTaskList } from '../../app/src/tasks/changeTaskList';
import { createStoredTaskLists } from '../../app/src/tasks/createStoredTaskLists';
import { createTaskActions } from '../../app/src/tasks/createTaskActions';
import { stampEdits } from '../../app/src/tasks/stampEdits';
import type { Steps } from './page';
import type { PickOne } from './pickFrom';

/** Lists what a user can do with the tasks that are stored at that moment. */
export function createTaskSteps(isOld: boolean) {
  const setters = {
    setTasks: createSetter('nefo-tasks', isOld),
    setArchivedTasks: createSetter('nefo-archived-tasks', isOld),
    setCancelledTasks: createSetter('nefo-cancelled-tasks', isOld),
  };
  const play = () => {};
  const lists = createStoredTaskLists(setters);
  const { active, archive, cancelled } = lists;
  const shownLists = {
    ...{ ...setters, playSound: play },
    get tasks() {
      return active.read();
    },
  };
  const latest = { current: shownLists } as unknown as OperationContext['latest'];
  const context: OperationContext = { lists, latest, undos: { current: [] }, play };
  const operations = {
    ...createTaskActions(setters, play, play),
    ...createEditOperations(context),
    ...createMoveOperations(shownLists),
    ...createArchiveOperations(context),
  };

  return (name: string, pick: PickOne): Steps => {
    const add = () => operations.addTasksFromText(`${name}\n- ${name}step`, 'all');
    const rename = (task: Task) => () =>
      operations.saveTaskEdit(task.id, `${task.text.split(' ')[0]} ${name}`, task);
    const steps: Steps = [add, add];

    const [task, other] = [pick(active.read()), pick(active.read())];
    if (task && other) {
      const { id } = task;
      steps.push(
        rename(task),
        () => operations.markTaskDone(id),
        () => operations.saveDueDateEdit(id, pick(['@2026.10.1', '@2026.11.2', '']) ?? '', task),
        () => operations.completeTask(id),
        () => operations.cancelTask(id),
        () => operations.cancelTaskWithUndo(id),
        () => operations.clearCompleted(),
        () => operations.moveTaskToPage(id, 'brain-dump-secondary'),
        () => operations.reorderVisibleTasks('all', 0, pick([1, 2, 3]) ?? 1),
        () => operations.addSubtask(task, `${name}step`),
        () => operations.demoteTask(task, other, null),
      );
    }
    const step = pick(task?.subtasks ?? []);
    if (task && step) {
      const renamed = `${step.text.split(' ')[0]} ${name}`;
      steps.push(
        () => active.changeAt([task.id, step.id], toggleTaskDone),
        () => operations.saveSubtaskEdit(task.id, step.id, renamed, step),
        () => operations.saveSubtaskEdit(task.id, step.id, '', step),
        () => operations.reorderSubtasks(task.id, 0, pick([1, 2]) ?? 1),
        () => operations.promoteSubtask(task, step, null),
      );
    }
    const finished = pick(archive.read());
    if (finished) {
      const { id } = finished;
      steps.push(
        rename(finished),
        () => operations.toggleFavorite(id),
        () => operations.unarchiveTask(id),
        () => operations.deleteArchivedTask(id),
      );
    }
    const dropped = pick(cancelled.read());
    if (dropped) {
      steps.push(
        () => operations.undoLastDeletion(),
        () => operations.uncancelTask(dropped.id),
        () => operations.restoreCancelledAsNew(dropped, 'all'),
        () => operations.deletePermanently(dropped.id),
      );
    }
    return steps;
  };
}

/** Stores a list like the hook of the task list or, for an old device, like a version that noted no edits. */
function createSetter(key: TaskListKey, isOld: boolean): SetTaskList {
  return (change) => {
    const text = readText(key);
    const stored = text === null ? [] : (parseShared(key, text) as readonly Task[]);
    const changed = change(stored);
    const next = isOld ? followStamps(stored, changed) : stampEdits(key, stored, changed);
    try {
      if (next !== stored) writeStorageList(key, next);
      return true;
    } catch {
      return false;
    }
  };
}
