/*
 * Plays out random histories on three simulated devices and checks that merging their data gives
 * one answer, whichever side starts. playDevices turns a seed into a world: what each device holds
 * at the end, and a log of what was made, deleted, nested and edited. The test merges those values
 * in several orders and holds the results against each other and against the log. Where the order
 * of meeting may matter, onlyKept first cuts both results down to what must agree. Every failure
 * message carries the seed of its history.
 */
import { expect, test } from 'vitest';
import { pickFrom } from '../../../../tests/sync/pickFrom';
import type { BoardItem } from '../../records/card/boardItem';
import { createFinder, followStamps, stampMove } from '../../records/task/followStamps';
import { insertTasksFromText } from '../../records/task/insertTasksFromText';
import { moveOnPage } from '../../records/task/moveInList';
import type { Task, TaskId, TaskListKey } from '../../records/task/task';
import { moveTaskLevel } from '../../records/task/taskLevels';
import {
  changeAtPath,
  nextOrder,
  removeSubtask,
  toggleTaskDone,
} from '../../records/task/taskTree';
import type { SyncedStorageKey } from '../../storage/syncKeys';
import type { TombstoneMap } from '../../storage/tombstones';
import { BOARD_KEY, stampBoardItem, stampPartitionList } from '../../utils/boardSync';
import { stampAfter } from '../../utils/stampAfter';
import { flattenTasks } from '../../utils/taskIdentity';
import { findKeysToUpload } from '../known/findKeysToUpload';
import type { SyncedValues } from './buildMergePlan';
import { mergeSyncedValues } from './mergeSyncedValues';
import { mergeTombstones } from './mergeTombstones';

/**
 * The order counts: moveLevel takes the first name as the list it changes and the other two as
 * collections whose tasks are only passed along.
 */
const LISTS: TaskListKey[] = ['nefo-tasks', 'nefo-archived-tasks', 'nefo-cancelled-tasks'];
const HOUR = 3_600_000;

test('devices that work apart agree afterwards, and have all that nobody deleted', () => {
  // Seeds run on from a random start, so each run tries 150 other histories. To replay a failure,
  // add the seed from its hint to the fixed ones below; the choices follow the seed, though the
  // dates still start from the current time.
  const first = Math.floor(Math.random() * 1e9);
  const random = Array.from({ length: 150 }, (_, index) => first + index);
  // Two seeds that once found a fault, and random ones.
  for (const seed of [959426763, 1023772, ...random]) {
    const world = playDevices(seed);
    const [a, b, c] = world.devices.map(({ values }) => values) as Triple;
    const hint = `seed ${seed}`;

    // Swapping the sides, or merging the result with either side again, must change nothing.
    // Otherwise devices would go on sending each other new versions.
    const both = merge(a, b);
    expect(merge(b, a), hint).toEqual(both);
    expect(merge(both, a), hint).toEqual(both);
    expect(merge(both, b), hint).toEqual(both);
    // A device that has taken in the merge must have nothing left to upload, or each sync would
    // cause another.
    expect(findKeysToUpload(merge(both, a), both), hint).toEqual([]);
    const all = merge(both, c);
    // Grouping the three devices differently may change what onlyKept leaves out, so here the
    // reduced values are compared and not the full ones.
    expect(onlyKept(merge(a, merge(c, b)), world), hint).toEqual(onlyKept(all, world));
    // Within one order of syncing, all devices must end up exactly equal. Between the two orders
    // only the reduced values must match. Each call gets a fresh array because syncAll overwrites
    // its entries.
    for (const synced of [syncAll([a, b, c]), syncAll([c, a, b])]) {
      for (const device of synced) expect(device, hint).toEqual(synced[0]);
      expect(onlyKept(synced[0], world), hint).toEqual(onlyKept(all, world));
    }

    // Steps are flattened in beside their tasks, and each gets the name of the list it was found
    // in, so that the list can be checked below like any other field.
    const tasks = LISTS.flatMap((key) =>
      flattenTasks<Task>(listOf(all, key)).map((task) => ({ ...task, key })),
    );
    const ids = [...tasks, ...listOf(all, BOARD_KEY)].map(({ id }) => id);
    // An id that occurs twice means that a task stands in two lists, or both as a task and as a
    // step. Then the set is smaller than the array.
    const single = ids.filter((id) => !world.mayStandTwice(id));
    expect(new Set(single).size, hint).toBe(single.length);
    const kept = [...world.made].filter((id) => !world.deleted.has(id));
    expect(ids, hint).toEqual(expect.arrayContaining(kept));
    expectLatest(all, [a, b, c], world, hint);
    for (const [{ id, field }, values] of latestEdits(world)) {
      const task = tasks.find((task) => task.id === id);
      if (!world.deleted.has(id))
        expect(values, `${hint}: ${field} of ${id}`).toContain(task?.[field]);
    }
  }
});

type Triple = [SyncedValues, SyncedValues, SyncedValues];
type Entry = Task & BoardItem;

const findKey = (values: SyncedValues, { id }: Task) =>
  LISTS.find((key) => listOf(values, key).some((task) => task.id === id));

/**
 * Tasks and cards share this reader, hence the joint Entry type. A key that is missing or null
 * reads as an empty list.
 */
const listOf = (values: SyncedValues, key: SyncedStorageKey) =>
  (values[key] ?? []) as readonly Entry[];

/** As a device stores it; an empty list is the same as none. */
function merge(here: SyncedValues, there: SyncedValues): SyncedValues {
  // The merge result is laid over the device's own values, so a key that the merge does not return
  // keeps what was here.
  const values = Object.entries({ ...here, ...mergeSyncedValues(here, there) });
  return Object.fromEntries(values.filter(([, value]) => !Array.isArray(value) || value.length));
}

/** Each device in turn takes what the cloud has, and leaves there what it knows itself. */
function syncAll(devices: Triple): Triple {
  // In the first round the first device meets an empty cloud and learns nothing from the others;
  // it gets their data in the second round. The further rounds show whether the result has
  // settled, since a merge that kept changing would leave the last three snapshots unequal.
  let cloud: SyncedValues = {};
  const rounds = [0, 1, 2, 3].map(() =>
    devices.map((_, index) => {
      cloud = merge(devices[index] ?? {}, cloud);
      devices[index] = cloud;
      return cloud;
    }),
  );
  return rounds.at(-1) as Triple;
}

/**
 * What does not depend on which devices met first. A deleted task may come back from a list in which
 * it had been put away before; a task's place and its steps may come from a version that was deleted.
 * If a task becomes a step, its own steps stand beside it from then on, and nothing connects them any
 * more. So they stay there, even if another device has deleted their former task, or moved it on.
 */
function onlyKept(values: SyncedValues, { deleted, parents }: World) {
  // If step 7 stood in task 5, and 5 was itself once a step of 3, then parents has an entry for 5,
  // and 7 is left out of the comparison.
  const staysPut = ({ id }: Task) =>
    !deleted.has(id) && ![...(parents.get(id) ?? [])].some((parent) => parents.has(parent));
  // Sets are compared without regard to order, so neither the places of tasks nor those of steps
  // count here. Of a step only the id is compared.
  const lists = LISTS.map((key) => {
    const kept = listOf(values, key).filter(({ id }) => !deleted.has(id));
    const tasks = kept.map(({ id, text, done, dueDate, subtasks }) => ({
      id,
      text,
      done,
      dueDate,
      subtasks: new Set(subtasks?.filter(staysPut).map(({ id }) => id)),
    }));
    return [key, new Set(tasks)];
  });
  // Boards, settings and times of change stay in the comparison as they are. The marks of deletion
  // are blanked, as they may differ with the order of meeting.
  return { ...values, ...Object.fromEntries(lists), 'nefo-deleted-ids': {} };
}

/** The last change of each field of a task, with its values. Two devices may have changed it in one moment. */
function latestEdits({ edits }: World): [Edit, unknown[]][] {
  const latest = new Map<string, [Edit, unknown[]]>();
  // The log is in order of steps, not of time, because the clocks differ. An edit logged later may
  // thus carry an earlier stamp and must lose. With "Tea 3" at 12:00, "Tea 9" at 10:00 and "Tea
  // 11" at 12:00, both "Tea 3" and "Tea 11" are accepted.
  for (const edit of edits) {
    const name = `${edit.id} ${edit.field}`;
    const [last, values] = latest.get(name) ?? [];
    if (last?.at === edit.at) values?.push(edit.value);
    else if (edit.at > (last?.at ?? '')) latest.set(name, [edit, [edit.value]]);
  }
  return [...latest.values()];
}

/** Each field of a card. Two devices may have changed it in one moment. */
function expectLatest(merged: SyncedValues, devices: Triple, { deleted }: World, hint: string) {
  const expectOf = (
    keys: SyncedStorageKey[],
    getValue: (entry: Entry) => unknown,
    getTime: (entry: Entry) => unknown,
  ) => {
    const copies = devices.flatMap((values) => keys.flatMap((key) => listOf(values, key)));
    for (const entry of keys.flatMap((key) => listOf(merged, key))) {
      if (deleted.has(entry.id)) continue;
      const versions = copies.filter(({ id }) => id === entry.id);
      // The plain sort compares times as text. That is also their order in time for ISO dates and
      // for millisecond counts of equal length, and the 0 of a field without a stamp comes first.
      const latest = versions.map(getTime).sort().at(-1);
      const values = versions.filter((version) => getTime(version) === latest).map(getValue);
      expect(values, hint).toContain(getValue(entry));
    }
  };
  // Each field is checked by its own time, so a merged card may rightly have its content from one
  // device and its partition from another.
  for (const field of ['content', 'pinned', 'partition'] as const) {
    expectOf(
      [BOARD_KEY],
      (card) => card[field],
      (card) => card._boardSync?.fields[field]?.at ?? 0,
    );
  }
}

/** Once there were marks of deletion, their key stays, even if all of them have gone. */
const NOTHING: SyncedValues = { 'nefo-deleted-ids': {} };

type World = ReturnType<typeof playDevices>;
/**
 * `ahead` is in milliseconds and is added to the common clock; a negative value makes the device
 * run behind.
 */
type Device = { values: SyncedValues; ahead: number; isOld?: boolean };

/**
 * 'key' is not stored in a task: it stands for the list that holds it, so that a move between
 * lists is logged as an edit too.
 */
const FIELDS = ['text', 'done', 'dueDate', 'key'] as const;
type Edit = { id: unknown; field: (typeof FIELDS)[number]; value: unknown; at: string };

/**
 * Three devices whose clocks are hours apart do what users do, and sometimes hear of each other. One has
 * an older version, which notes nothing, so that whatever it writes was changed there as a whole.
 */
function playDevices(seed: number) {
  const pick = pickFrom(seed);
  // The common clock advances in multiples of 100 ms. The odd 11 and 23 therefore keep the raw
  // readings of two devices from being equal, even when the hours between them cancel out.
  const devices: Device[] = [
    { values: NOTHING, ahead: 0 },
    { values: NOTHING, ahead: 3 * HOUR + 11 },
    { values: NOTHING, ahead: 23 - 5 * HOUR, isOld: pick([true, false]) },
  ];
  const edits: Edit[] = [];
  const made = new Set<unknown>();
  const deleted = new Set<unknown>();
  /** Each task that was ever a step, with the tasks in which it stood. */
  const parents = new Map<unknown, Set<TaskId>>();
  for (let step = 0, clock = Date.now(); step < 60; step++) {
    // The common clock also supplies new ids, as it grows with each step while the devices' own
    // clocks may run into each other.
    clock += pick([100, 1000, HOUR]) ?? 0;
    const device = pick(devices) as Device;
    const ms = clock + device.ahead;
    const now = new Date(ms).toISOString();
    const text = `Tea ${step}`;

    // Only the changed keys get a new time, read from this device's clock. The values are replaced
    // and not altered, since devices share objects after a sync, and NOTHING from the start.
    const store = (changes: SyncedValues) => {
      const meta = Object.fromEntries(Object.keys(changes).map((key) => [key, ms]));
      const known = Object(device.values['nefo-sync-meta']);
      device.values = { ...device.values, ...changes, 'nefo-sync-meta': { ...known, ...meta } };
    };
    const storeTasks = (key: TaskListKey, next: readonly Task[]) => {
      const { values, isOld } = device;
      const known = listOf(values, key);
      const others = LISTS.filter((other) => other !== key).flatMap((key) => listOf(values, key));
      const stamped = followStamps(known, next, isOld ? undefined : createFinder(() => others));
      store({ [key]: stamped });
      for (const { id, subtasks = [] } of stamped) {
        for (const step of subtasks) parents.set(step.id, new Set(parents.get(step.id)).add(id));
      }
      // Former versions are looked up in all lists as they were before the store, so a task that
      // has come from another list is compared with its old self.
      const findFormer = createFinder(() => flattenTasks<Task>([...others, ...known]));
      for (const task of flattenTasks(stamped)) {
        const former = findFormer(task);
        if (task === former || task.updatedAt === former?.updatedAt) continue;
        for (const field of FIELDS) {
          const [before, value] =
            field === 'key'
              ? [former && findKey(values, former), key]
              : [former?.[field], task[field]];
          // A new task logs all its fields, a known one just those that differ. On an old device
          // all fields count even if equal, because its write stands for the whole record.
          if (!isOld && former && before === value) continue;
          edits.push({ id: task.id, field, value, at: String(task.updatedAt) });
        }
      }
    };
    const leave = (key: TaskListKey | typeof BOARD_KEY, record: Entry, at = ms) => {
      const marks = (device.values['nefo-deleted-ids'] ?? {}) as TombstoneMap;
      const bucket = { ...marks[key], [record.id]: new Date(at).toISOString() };
      // The record is found by identity, so callers must pass the very object that the list holds.
      const others = listOf(device.values, key).filter((other) => other !== record);
      store({ [key]: others, 'nefo-deleted-ids': { ...marks, [key]: bucket } });
    };

    const moveLevel = (direction: 'demote' | 'promote', sourceId: TaskId, parentId: TaskId) => {
      const [stored = [], ...reservedCollections] = LISTS.map((key) => listOf(device.values, key));
      const moved = flattenTasks<Task>(stored).filter(({ id }) =>
        [sourceId, parentId].includes(id),
      );
      // The time is passed through stampAfter for both records, as either may have been stamped by
      // a device whose clock is ahead.
      const at = moved.reduce((at, { updatedAt }) => stampAfter(updatedAt, at), now);
      const move = { direction, sourceId, parentId, reservedCollections, now: at };
      const result = moveTaskLevel(stored, move);
      if (!result.ok) return;
      storeTasks('nefo-tasks', result.tasks);
      const marks = (device.values['nefo-deleted-ids'] ?? {}) as TombstoneMap;
      const { [sourceId]: known, ...others } = marks['nefo-tasks'] ?? {};
      // A demoted task leaves the top level, so its id gets a mark there. Promoting takes that
      // mark away; if there was none, the marks and their time stay untouched.
      const bucket = direction === 'demote' ? { ...others, [sourceId]: at } : others;
      if (known || direction === 'demote')
        store({ 'nefo-deleted-ids': mergeTombstones({ ...marks, 'nefo-tasks': bucket }) });
    };

    const key = pick(LISTS) as TaskListKey;
    const tasks = listOf(device.values, key);
    const task = pick(tasks);
    const stepId = task?.subtasks?.[0]?.id;
    // Returns an action and does not run it yet. Without a path the change applies to the task
    // itself, with a step's id to that step.
    const edit =
      (change: (task: Task) => Task, ...path: TaskId[]) =>
      () =>
        task && storeTasks(key, changeAtPath(tasks, [task.id, ...path], now, change));
    const cards = listOf(device.values, BOARD_KEY);
    const card = pick(cards);
    const actions: Record<string, () => void> = {
      addTask() {
        const stored = listOf(device.values, 'nefo-tasks');
        const added = insertTasksFromText(stored, `${text}\n- Milk`, { now, startId: clock });
        if (!added.ok) return;
        for (const id of added.ids) made.add(Number(id));
        storeTasks('nefo-tasks', added.tasks);
      },
      addCard() {
        made.add(clock);
        const card = { id: clock, type: 'text', content: text, createdAt: now, updatedAt: now };
        store({ [BOARD_KEY]: [stampBoardItem(undefined, card, ms), ...cards] });
      },
      sync() {
        // Not done through store: taking in data is no change of the user's, so it must not give
        // the keys a new time.
        device.values = merge(device.values, (pick(devices) as Device).values);
      },
      chooseTabs() {
        const tabs = device.values['nefo-pasteboard-tabs'] as string[];
        const names = pick([['A'], ['B', 'A'], []]) as string[];
        store({ 'nefo-pasteboard-tabs': stampPartitionList(tabs, names, ms) });
      },
      chooseSettings: () =>
        store({
          'nefo-active-scheme-name': pick([null, 'Mine', 'Work']),
          // No default: it would count as never chosen, but a removal that meets it would get its later time.
          'nefo-cycle': pick([null, { cycleLength: step + 30, updatedAt: now }]),
          'nefo-reframer-active-tags-v2': pick([['a'], ['b', 'a']]),
          'nefo-recent-archive-searches': pick([['a'], ['b', 'a']]),
        }),
    };
    if (task) {
      Object.assign(actions, {
        rename: edit((old) => ({ ...old, text })),
        tick: edit((old) => toggleTaskDone(old, now)),
        plan: edit((old) => ({ ...old, dueDate: text })),
        addStep: edit((old) => {
          const step = { id: clock, text, order: nextOrder(old.subtasks ?? []), updatedAt: now };
          return { ...old, subtasks: [...(old.subtasks ?? []), step] };
        }),
        place() {
          const moved = moveOnPage(tasks, 'all', task.id, (pick(tasks) as Task).id, now);
          if (moved && key === 'nefo-tasks') storeTasks(key, moved);
        },
        demote: () => moveLevel('demote', task.id, (pick(tasks) as Task).id),
        moveTask() {
          const to = pick(LISTS) as TaskListKey;
          if (to === key) return;
          const marks = (device.values['nefo-deleted-ids'] ?? {}) as TombstoneMap;
          // The task may have left the target list before, and a mark there would remove any
          // version that is not newer. The new stamp therefore has to pass that mark.
          const updatedAt = stampAfter(marks[to]?.[task.id], stampMove(task, now));
          const moved = { ...task, updatedAt, archivedAt: now };
          // The task is stored in its new list before it leaves the old one. The other way round,
          // its former version could not be found and all its fields would count as new.
          storeTasks(to, [moved, ...listOf(device.values, to)]);
          leave(key, task, Date.parse(stampAfter(task.updatedAt, now)));
        },
        deleteTask() {
          for (const { id } of flattenTasks<Task>([task])) deleted.add(id);
          // A mark removes versions up to its own time. If the task was stamped 15:00 elsewhere
          // and this clock says 10:00, a plain mark of 10:00 would let the task return.
          leave(key, task, Date.parse(stampAfter(task.updatedAt, now)));
        },
      });
    }
    if (task && stepId) {
      Object.assign(actions, {
        tickStep: edit((old) => toggleTaskDone(old, now), stepId),
        renameStep: edit((old) => ({ ...old, text }), stepId),
        promote: () => moveLevel('promote', stepId, task.id),
        deleteStep() {
          deleted.add(stepId);
          edit((old) => removeSubtask(old, stepId, now))();
        },
      });
    }
    if (card) {
      Object.assign(actions, {
        editCard() {
          const change = pick([{ content: text }, { pinned: !card.pinned }, { partition: text }]);
          const edited = stampBoardItem(card, { ...card, ...change, updatedAt: now }, ms);
          store({ [BOARD_KEY]: cards.map((other) => (other === card ? edited : other)) });
        },
        deleteCard() {
          deleted.add(card.id);
          // Goes at least one past the card's revision: with a clock at 1000 and a revision of
          // 1500 the mark is 1501.
          leave(BOARD_KEY, card, Math.max(ms, (card._boardSync?.revision ?? 0) + 1));
        },
      });
    }
    // Adding a task is in the draw twice and syncing three times, so that histories have enough
    // tasks and enough meetings.
    pick([...Object.values(actions), actions.addTask, actions.sync, actions.sync])?.();
  }
  // A step goes with its task, and an older version may remove steps that it does not know.
  const hasOld = devices.some(({ isOld }) => isOld);
  // One pass may meet a step before its parent has been marked. Repeating it once per entry
  // carries a deletion down a chain of any depth, whatever the order of the map.
  for (const _ of parents) {
    for (const [id, tasks] of parents) {
      if (hasOld || [...tasks].some((parent) => deleted.has(parent))) deleted.add(id);
    }
  }
  // Once a task has been a step, its list follows from the task it stands in, so its own moves
  // between lists are not checked.
  const placed = edits.filter(({ id, field }) => field !== 'key' || !parents.has(id));
  // An older version notes no moves, and others gave the same id to steps of different tasks.
  const mayStandTwice = (id: unknown) => hasOld && parents.has(id);
  return { devices, made, deleted, parents, mayStandTwice, edits: placed };
}
