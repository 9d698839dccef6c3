import { HOME, readEdits, withEditTimes } from '../../records/editTimes';
import { getItemCreatedAt } from '../../records/task/creationTime';
import type { Task, TaskId } from '../../records/task/task';
import { flattenTasks } from '../../utils/taskIdentity';
import { toTime } from '../../utils/toTime';
import { isSameValue } from './canonicalJson';
import { followAll, mergeRecord } from './mergeRecord';
import type { SyncedItem } from './mergeSyncedItems';

type Lists = readonly (readonly Task[])[];
/** Where a record stands: a step among those of its task, `parent`, and a task in one of the lists. */
type Place = { task: Task; parent?: Task };
/** By a task's id: the only place where it is to stand, and what is to be stored there. */
type Homes = Map<string, { place: Place; task: Task }>;

/**
 * Leaves each task only at the place to which it was moved last: a list, or the steps of another task. If two
 * devices have moved it to different places, each of the merged lists holds a copy. Edits in the other copies are
 * added to the one that stays, also those in `deleted`, the records that the merge has just removed.
 */
export function settleMoves(lists: Lists, deleted: readonly Task[]): Lists {
  const outdated = flattenTasks(deleted);
  // Each copy of a task has its own copies of the steps. So tasks are joined first, and steps are looked for
  // in what is left.
  const joined = joinLists(lists, outdated);
  const wanted = new Set(outdated.map(({ id }) => String(id)));
  addRepeated(wanted, joined);
  if (!wanted.size) return joined;

  const copies = groupById(outdated);
  const { places, successors } = findPlaces(joined, wanted, copies);
  const homes: Homes = new Map();
  const sorted = [...places].map(
    ([id, standing]) => [id, standing.toSorted(compareHomes)] as const,
  );
  for (const [id, standing] of sorted.toSorted(compareMoves)) {
    const place = standing.find(({ parent }) => !isWithin(homes, parent, id)) ?? standing[0];
    if (place) homes.set(id, { place, task: place.task });
  }
  for (const [id, home] of homes) {
    const { place } = home;
    const others = (places.get(id) ?? []).filter((other) => other !== place);
    const gone = (copies.get(id) ?? []).map((task) => ({ task }));
    const same = [...others, ...gone].filter((other) => isSameTask(other, place));
    home.task = addEdits(place.task, same);
  }
  for (const [id, successor] of successors) {
    if (places.has(id)) continue;
    const name = String(successor.id);
    const { place, task } = homes.get(name) ?? { place: { task: successor }, task: successor };
    homes.set(name, {
      place,
      task: addEdits(
        task,
        (copies.get(id) ?? []).map((task) => ({ task })),
      ),
    });
  }
  return joined.map((list) => settleTasks(list, homes));
}

/** When a task or step came to the place where it stands. */
export const getHomeTime = (task: Task): number => readEdits(task).timeOf(HOME);

/**
 * Leaves each task in only one of the lists, and adds the edits of its other copies and of the outdated ones. Steps
 * that are removed meanwhile are added to `outdated`, since they may stand elsewhere and lack edits there.
 */
function joinLists(lists: Lists, outdated: Task[]): Lists {
  const gone = groupById(outdated);
  const known = new Set<string>(gone.keys());
  const repeated = new Set<string>();
  for (const { id } of lists.flat()) {
    const name = String(id);
    (known.has(name) ? repeated : known).add(name);
  }
  if (!repeated.size) return lists;

  const changes = new Map<Task, Task | null>();
  const standing = lists.flat().filter(({ id }) => repeated.has(String(id)));
  const onDeleted = (step: Task) => outdated.push(...flattenTasks([step]));
  for (const [id, tasks] of groupById(standing)) {
    const [home, ...further] = tasks.map((task) => ({ task })).sort(compareHomes) as [
      Place,
      ...Place[],
    ];
    const copies = further.filter((other) => isSameTask(other, home));
    for (const { task } of copies) changes.set(task, null);
    const others = (gone.get(id) ?? []).map((task) => ({ task }));
    const same = [...copies, ...others.filter((other) => isSameTask(other, home))];
    changes.set(home.task, addEdits(home.task, same, onDeleted));
  }
  return lists.map((list) => {
    const next = list.flatMap((task) => {
      const changed = changes.get(task);
      return changed === undefined ? task : (changed ?? []);
    });
    return isSameList(next, list) ? list : next;
  });
}

function groupById(tasks: readonly Task[]): ReadonlyMap<string, readonly Task[]> {
  const groups = new Map<string, Task[]>();
  for (const task of tasks) {
    const id = String(task.id);
    const group = groups.get(id);
    if (group) group.push(task);
    else groups.set(id, [task]);
  }
  return groups;
}

const isSameList = (next: readonly Task[], list: readonly Task[]) =>
  next.length === list.length && next.every((task, index) => task === list[index]);

/**
 * Whether a task would get into itself, because its new `parent` stands somewhere within it. This happens if two
 * devices have put two tasks into each other. Later moves have their place in `homes` already, so they win.
 */
function isWithin(homes: Homes, parent: Task | undefined, id: string): boolean {
  const seen = new Set<string>();
  for (let task = parent; task; task = homes.get(String(task.id))?.place.parent) {
    const name = String(task.id);
    if (name === id || seen.has(name)) return true;
    seen.add(name);
  }
  return false;
}

/** Adds all ids that more than one task or step in the lists has. */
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

/**
 * Finds all places of the wanted tasks, by their ids. A task that is cancelled in the task list gets another id (in the
 * calendar it keeps its own), so `successors` holds, by the former ids, the tasks that go on under a new one.
 */
function findPlaces(
  lists: Lists,
  wanted: ReadonlySet<string>,
  outdated: ReadonlyMap<string, readonly Task[]>,
) {
  const places = new Map<string, Place[]>();
  const successors = new Map<string, Task>();
  for (const task of lists.flat()) {
    collect(task);
    // Edits of a former copy can only be added if it is known when each field of the successor was changed.
    // A cancelled task has these times from before. For one that was restored since, its notes must tell them.
    const isDated = task.cancelledAt || readEdits(task).fields.has(HOME);
    for (const id of (isDated && task.previousTaskIds) || []) {
      if (wanted.has(id)) successors.set(id, task);
    }
  }
  return { places, successors };

  function collect(task: Task, parent?: Task) {
    const id = String(task.id);
    if (wanted.has(id)) places.set(id, [...(places.get(id) ?? []), { task, parent }]);
    // A step may have been a task until now, and still get steps of its own from the copy that has just gone.
    const former = (parent && outdated.get(id)) || [];
    const { subtasks } = former.length
      ? addEdits(
          task,
          former.map((task) => ({ task })),
        )
      : task;
    if (Array.isArray(subtasks)) for (const step of subtasks) collect(step, task);
  }
}

/** Sorts places by the time of the move, the latest first. Of two in the same moment, a step comes first. */
const compareHomes = (one: Place, other: Place) =>
  getHomeTime(other.task) - getHomeTime(one.task) ||
  Number(Boolean(other.parent)) - Number(Boolean(one.parent));

type Standing = readonly [id: string, places: readonly Place[]];

const compareMoves = ([id, [one]]: Standing, [otherId, [other]]: Standing) =>
  (one && other && compareHomes(one, other)) || (id < otherId ? -1 : 1);

/**
 * Whether two records with the same id are copies of one task. Older versions of Tavrin gave the same id to different
 * tasks, and to steps of different tasks.
 */
function isSameTask(one: Place, other: Place): boolean {
  if (Boolean(one.parent) !== Boolean(other.parent)) return true;
  if (one.parent && one.parent === other.parent) return true;
  const [created, otherCreated] = [one, other].map(({ task }) => toTime(getItemCreatedAt(task)));
  // If an older version of Tavrin has written the task since, the times in its notes don't count any more. But
  // they still tell that it was moved.
  const hasMoved = [one, other].some(({ task }) => HOME in Object(task._edits?.fields));
  return created === otherCreated && (hasMoved || (!one.parent && toTime(one.task.createdAt) > 0));
}

/** Adds the edits of its copies to a task, which keeps its id and its place. */
function addEdits(known: Task, copies: readonly Place[], onDeleted?: (step: Task) => void): Task {
  const own: Partial<Task> = Object.fromEntries(OWN_FIELDS.map((name) => [name, known[name]]));
  const options = { isByField: true, onDeleted: onDeleted as (step: SyncedItem) => void };
  const task = copies.reduce(
    (task, copy) => mergeRecord<SyncedItem>(task, { ...copy.task, ...own }, options) as Task,
    known,
  );
  return isSameValue(task, known) ? known : task;
}

const OWN_FIELDS = [
  'id',
  'previousTaskIds',
  'lifecycleEvents',
  'order',
  'orderUpdatedAt',
  'archivedAt',
  'cancelledAt',
  'cancelledFrom',
] satisfies (keyof Task)[];

function settleTasks(tasks: readonly Task[], homes: Homes, parent?: Task): readonly Task[] {
  const next = tasks.flatMap((known) => {
    const home = homes.get(String(known.id));
    const isSame = home && isSameTask({ task: known, parent }, home.place);
    if (isSame && home.place.parent?.id !== parent?.id) return [];
    const task = isSame ? home.task : known;
    const { subtasks } = task;
    if (!Array.isArray(subtasks)) return [task];
    const steps = settleTasks(subtasks, homes, known);
    if (parent && task !== known && steps.length) return liftSteps(parent, task, steps);
    return steps === subtasks ? [task] : [withSteps(task, steps)];
  });
  return isSameList(next, tasks) ? tasks : parent ? joinSteps(next) : next;
}

/** If a task that has steps becomes a step, its steps stand behind it, as no screen shows steps of steps. */
const liftSteps = (parent: Task, step: Task, steps: readonly Task[]): Task[] => [
  withSteps(step, []),
  ...steps.map((task) => {
    const { rest, lists, fields } = readEdits(task);
    const updatedAt = followAll([parent, task]);
    // Its place is dated no later than needed, as another device may have moved the step meanwhile.
    fields.set(HOME, toTime(followAll([task])));
    return withEditTimes({ ...task, updatedAt }, rest, fields, lists);
  }),
];

/** Merges copies of a step: one may have stood here already when another came along with its former task. */
function joinSteps(steps: readonly Task[]): readonly Task[] {
  const joined = new Map<TaskId, Task>();
  for (const step of steps) {
    const known = joined.get(step.id);
    joined.set(step.id, known ? mergeRecord(known, step, { isByField: true }) : step);
  }
  return joined.size < steps.length ? [...joined.values()] : steps;
}

/** Replaces the steps of a task, and notes when each missing one left, so that no older copy brings it back. */
function withSteps(task: Task, subtasks: readonly Task[]): Task {
  const { rest, lists, fields } = readEdits(task);
  const kept = new Set(subtasks.map(({ id }) => id));
  const updatedAt = followAll([task, ...(task.subtasks ?? [])]);
  for (const step of task.subtasks ?? []) {
    // Not later than needed, as another device may have moved the step back in the meantime.
    if (!kept.has(step.id)) fields.set(`subtasks ${step.id}`, toTime(followAll([step])));
  }
  return withEditTimes({ ...task, subtasks, updatedAt }, rest, fields, lists);
}
