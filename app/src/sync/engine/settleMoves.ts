import { HOME, readEdits, withNotes } from '../../records/editNotes';
import { getItemCreatedAt } from '../../records/task/creationTime';
import type { Task, TaskId } from '../../records/task/task';
import { flattenTasks } from '../../utils/taskIdentity';
import { toTime } from '../../utils/toTime';
import { followAll, mergeRecord, withFields } from './mergeRecord';

type Lists = readonly (readonly Task[])[];
/** A task, or a step with its task. */
type Place = { task: Task; parent?: Task };

/**
 * A task that was put away on one device and changed on another stands in two lists, and one that became a
 * step in a list and a task. It belongs where it was moved last, with all that was changed elsewhere, also
 * in copies that a merge has just deleted.
 */
export function settleMoves(lists: Lists, deletedTasks: readonly Task[]): Lists {
  const deleted = flattenTasks(deletedTasks);
  const standing = findPlaces(lists, deleted);
  /** Null for a copy that has to go. */
  const changes = new Map<Task, Task | null>();
  for (const [id, places] of standing) {
    const [home, ...others] = places.toSorted(compareHomes) as [Place, ...Place[]];
    const copies = others.filter((place) => isSameTask(place, home)).map(({ task }) => task);
    if (id === String(home.task.id)) for (const copy of copies) changes.set(copy, null);
    else copies.length = 0;
    const outdated = deleted.filter((task) => String(task.id) === id && isSameTask({ task }, home));
    const known = changes.get(home.task) ?? home.task;
    if (changes.get(home.task) === null) continue;
    const merged = [...copies, ...outdated].reduce(mergeCopy, known);
    if (merged !== known) changes.set(home.task, merged);
  }
  return changes.size ? lists.map((list) => applyChanges(list, changes)) : lists;
}

/**
 * Where tasks stand that are in several places, or were also deleted somewhere. A task that was cancelled or
 * restored goes on under another id.
 */
function findPlaces(lists: Lists, deleted: readonly Task[]): Map<string, Place[]> {
  const wanted = new Set(deleted.map(({ id }) => String(id)));
  const known = new Set<TaskId>();
  for (const task of lists.flat()) {
    walk({ task }, ({ task: { id } }) => {
      if (known.has(id)) wanted.add(String(id));
      else known.add(id);
    });
  }
  const found = new Map<string, Place[]>();
  const renamed = new Map<string, Place[]>();
  if (!wanted.size) return found;
  const add = (places: typeof found, id: string, place: Place) => {
    if (wanted.has(id)) places.set(id, [...(places.get(id) ?? []), place]);
  };
  for (const task of lists.flat()) {
    walk({ task }, (place) => add(found, String(place.task.id), place));
    // A cancelled task keeps the times of its fields. Without notes, nobody knows them after its return.
    const isDated = task.cancelledAt || readEdits(task).fields.has(HOME);
    if (isDated) for (const id of task.previousTaskIds ?? []) add(renamed, id, { task });
  }
  return new Map([...renamed, ...found]);
}

function walk(place: Place, visit: (place: Place) => void) {
  visit(place);
  const { task: parent } = place;
  if (!Array.isArray(parent.subtasks)) return;
  for (const task of parent.subtasks) walk({ task, parent }, visit);
}

const getHomeTime = (task: Task) => readEdits(task).timeOf(HOME);

/** At the same moment it was a task before it became a step. */
const compareHomes = (one: Place, other: Place) =>
  getHomeTime(other.task) - getHomeTime(one.task) ||
  Number(Boolean(other.parent)) - Number(Boolean(one.parent));

/** Older versions gave one id to several tasks. */
function isSameTask(one: Place, other: Place): boolean {
  if (Boolean(one.parent) !== Boolean(other.parent)) return true;
  const [created, otherCreated] = [one, other].map(({ task }) => toTime(getItemCreatedAt(task)));
  const hasMoved = [one, other].some(({ task }) => readEdits(task).fields.has(HOME));
  return created === otherCreated && (hasMoved || (!one.parent && toTime(one.task.createdAt) > 0));
}

function mergeCopy(task: Task, copy: Task): Task {
  const { id, previousTaskIds, lifecycleEvents, order, orderUpdatedAt } = task;
  const { archivedAt, cancelledAt, cancelledFrom } = task;
  return withFields(mergeRecord(task, copy, { isByField: true }) as Task, {
    ...{ id, previousTaskIds, lifecycleEvents, order, orderUpdatedAt },
    ...{ archivedAt, cancelledAt, cancelledFrom },
  });
}

function applyChanges(
  tasks: readonly Task[],
  changes: ReadonlyMap<Task, Task | null>,
  parent?: Task,
): readonly Task[] {
  const next = tasks.flatMap((known) => {
    const task = changes.get(known) ?? known;
    if (changes.get(known) === null) return [];
    const { subtasks } = task;
    if (!Array.isArray(subtasks)) return [task];
    const steps = applyChanges(subtasks, changes, task);
    if (parent && task !== known && steps.length) return liftSteps(parent, task, steps);
    return steps === subtasks ? [task] : [withSteps(task, steps)];
  });
  return next.length === tasks.length && next.every((task, index) => task === tasks[index])
    ? tasks
    : parent
      ? joinSteps(next)
      : next;
}

/** Nobody would see the steps of a step, so they stand behind it. */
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

/** With a mark for each step that has gone, so that no other copy of the task brings it back. */
function withSteps(task: Task, subtasks: readonly Task[]): Task {
  const { rest, fields } = readEdits(task);
  const kept = new Set(subtasks.map(({ id }) => id));
  const updatedAt = followAll([task, ...(task.subtasks ?? [])]);
  for (const { id } of task.subtasks ?? []) {
    if (!kept.has(id)) fields.set(`subtasks ${id}`, toTime(updatedAt));
  }
  return withNotes({ ...task, subtasks, updatedAt }, rest, fields);
}
