import { HOME, readEdits, withNotes } from '../../records/editNotes';
import { getItemCreatedAt } from '../../records/task/creationTime';
import type { Task, TaskId } from '../../records/task/task';
import { flattenTasks } from '../../utils/taskIdentity';
import { toTime } from '../../utils/toTime';
import { isSameValue } from './canonicalJson';
import { followAll, mergeRecord, withFields } from './mergeRecord';

type Lists = readonly (readonly Task[])[];
/** A task, or a step with its task. */
type Place = { task: Task; parent?: Task };
/** What becomes of a record. Null removes it. */
type Changes = Map<Task, Task | null>;

/**
 * Leaves each task only in the list, or among the steps of the task, to which it was moved last. Two devices
 * may have put it into different ones. What was changed in the other copies is kept, also in those that the
 * merge has just deleted. Also answers when the tasks that had several copies were moved.
 */
export function settleMoves(
  lists: Lists,
  deleted: readonly Task[],
): { lists: Lists; movedAt: ReadonlyMap<string, string> } {
  const movedAt = new Map<string, string>();
  const outdated = flattenTasks(deleted);
  const wanted = new Set(outdated.map(({ id }) => String(id)));
  addRepeated(wanted, lists);
  if (!wanted.size) return { lists, movedAt };

  const changes: Changes = new Map();
  const { places, successors } = findPlaces(lists, wanted);
  for (const [id, standing] of places) {
    const [home, ...others] = standing.toSorted(compareHomes) as [Place, ...Place[]];
    const copies = others.filter((place) => isSameTask(place, home)).map(({ task }) => task);
    for (const copy of copies) changes.set(copy, null);
    movedAt.set(id, new Date(getHomeTime(home.task)).toISOString());
    const gone = outdated.filter((task) => String(task.id) === id && isSameTask({ task }, home));
    addEdits(changes, home.task, [...copies, ...gone]);
  }
  for (const [id, successor] of successors) {
    if (places.has(id)) continue;
    const gone = outdated.filter((task) => String(task.id) === id);
    addEdits(changes, successor, gone);
  }
  const settled = changes.size ? lists.map((list) => applyChanges(list, changes)) : lists;
  return { lists: settled, movedAt };
}

/** Adds the ids that several records have. */
function addRepeated(ids: Set<string>, lists: Lists) {
  const known = new Set<TaskId>();
  lists.forEach(look);

  function look(tasks: readonly Task[]) {
    for (const { id, subtasks } of tasks) {
      if (known.has(id)) ids.add(String(id));
      else known.add(id);
      if (Array.isArray(subtasks) && subtasks.length) look(subtasks);
    }
  }
}

/** Where the wanted tasks stand, and the tasks that replaced them under another id. */
function findPlaces(lists: Lists, wanted: ReadonlySet<string>) {
  const places = new Map<string, Place[]>();
  const successors = new Map<string, Task>();
  for (const task of lists.flat()) {
    collect(task);
    // A cancelled task keeps the times of its fields. Once it has returned, only its notes tell them.
    const isDated = task.cancelledAt || readEdits(task).fields.has(HOME);
    for (const id of (isDated && task.previousTaskIds) || []) {
      if (wanted.has(id)) successors.set(id, task);
    }
  }
  return { places, successors };

  function collect(task: Task, parent?: Task) {
    const id = String(task.id);
    if (wanted.has(id)) places.set(id, [...(places.get(id) ?? []), { task, parent }]);
    if (Array.isArray(task.subtasks)) for (const step of task.subtasks) collect(step, task);
  }
}

const getHomeTime = (task: Task) => readEdits(task).timeOf(HOME);

/** Of two moves in the same moment, the one into a task comes first, as it is made there last. */
const compareHomes = (one: Place, other: Place) =>
  getHomeTime(other.task) - getHomeTime(one.task) ||
  Number(Boolean(other.parent)) - Number(Boolean(one.parent));

/** Older versions gave the same id to several tasks, and to steps of different tasks. */
function isSameTask(one: Place, other: Place): boolean {
  if (Boolean(one.parent) !== Boolean(other.parent)) return true;
  const [created, otherCreated] = [one, other].map(({ task }) => toTime(getItemCreatedAt(task)));
  // Once an older version has written a task, its notes tell no times any more, but still that it was moved.
  const hasMoved = [one, other].some(({ task }) => HOME in Object(task._edits?.fields));
  return created === otherCreated && (hasMoved || (!one.parent && toTime(one.task.createdAt) > 0));
}

function addEdits(changes: Changes, known: Task, copies: readonly Task[]) {
  const task = changes.get(known) ?? known;
  const merged = changes.get(known) === null ? task : copies.reduce(addCopy, task);
  if (!isSameValue(merged, task)) changes.set(known, merged);
}

/** The task stays where it is, and who it is. */
function addCopy(task: Task, copy: Task): Task {
  const { id, previousTaskIds, lifecycleEvents, order, orderUpdatedAt } = task;
  const { archivedAt, cancelledAt, cancelledFrom } = task;
  return withFields(mergeRecord(task, copy, { isByField: true }) as Task, {
    ...{ id, previousTaskIds, lifecycleEvents, order, orderUpdatedAt },
    ...{ archivedAt, cancelledAt, cancelledFrom },
  });
}

function applyChanges(tasks: readonly Task[], changes: Changes, parent?: Task): readonly Task[] {
  const next = tasks.flatMap((known) => {
    const task = changes.get(known) ?? known;
    if (changes.get(known) === null) return [];
    const { subtasks } = task;
    if (!Array.isArray(subtasks)) return [task];
    const steps = applyChanges(subtasks, changes, task);
    if (parent && task !== known && steps.length) return liftSteps(parent, task, steps);
    return steps === subtasks ? [task] : [withSteps(task, steps)];
  });
  const isSame = next.length === tasks.length && next.every((task, index) => task === tasks[index]);
  return isSame ? tasks : parent ? joinSteps(next) : next;
}

/** No screen shows the steps of a step, so they get their place behind it. */
const liftSteps = (parent: Task, step: Task, steps: readonly Task[]): Task[] => [
  withSteps(step, []),
  ...steps.map((task) => {
    const { rest, fields } = readEdits(task);
    const updatedAt = followAll([parent, task]);
    return withNotes({ ...task, updatedAt }, rest, fields.set(HOME, toTime(updatedAt)));
  }),
];

function joinSteps(steps: readonly Task[]): readonly Task[] {
  const joined = new Map<TaskId, Task>();
  for (const step of steps) {
    const known = joined.get(step.id);
    joined.set(step.id, known ? mergeRecord(known, step, { isByField: true }) : step);
  }
  return joined.size < steps.length ? [...joined.values()] : steps;
}

/** Notes when each step left, so that no other copy of the task brings it back. */
function withSteps(task: Task, subtasks: readonly Task[]): Task {
  const { rest, fields } = readEdits(task);
  const kept = new Set(subtasks.map(({ id }) => id));
  const updatedAt = followAll([task, ...(task.subtasks ?? [])]);
  for (const { id } of task.subtasks ?? []) {
    if (!kept.has(id)) fields.set(`subtasks ${id}`, toTime(updatedAt));
  }
  return withNotes({ ...task, subtasks, updatedAt }, rest, fields);
}
