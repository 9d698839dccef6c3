import type { BoardItem } from '../../app/src/records/card/boardItem';
import { readEdits } from '../../app/src/records/editTimes';
import type { Task, TaskId } from '../../app/src/records/task/task';
import type { TombstoneMap } from '../../app/src/storage/tombstones';

type Texts = ReadonlyMap<string, string>;
type Entry = Task & BoardItem;
/** What a field became. `home` is the list or task in which the user saw the changed task or step. */
type Version = { at: number; value: string; home?: string };
type Writer = {
  /**
   * The time on the device, which dates the deletions of this write. It is 0 if records may be missing for
   * another reason, such as a crash or a full storage.
   */
  now: number;
  /** An older version notes no edits, so a merge takes its records as changed as a whole. */
  isOld: boolean;
  /**
   * Whether a written task is a new version. An import also writes tasks that it has only merged from known ones.
   */
  isChange?: (task: Task) => boolean;
};
/** A task or a step, with the key of its list. A step also has its task. */
type Standing = { task: Entry; home: string; parent?: Entry };

const TASK_LISTS = ['nefo-tasks', 'nefo-archived-tasks', 'nefo-cancelled-tasks'];
const BOARD = 'nefo-pasteboard';
const TASK_FIELDS = ['text', 'done', 'dueDate', 'partition', 'liked'] as const;
const CARD_FIELDS = ['content', 'note', 'pinned', 'partition', 'archivedAt'] as const;

/** Writes down what users did on all devices, and finds what is wrong with the result. */
export function createStory() {
  /**
   * The names of all records that were ever made. A name is the first word of a record's text, which never changes.
   */
  const made = new Set<string>();
  /** The names of deleted records, which may be missing. */
  const gone = new Set<string>();
  const versions = new Map<string, Version[]>();
  /**
   * The old and new ids of tasks that got another one. Older copies may be left on other devices, and change there.
   */
  const renewed = new Set<string>();
  /** The ids of steps that were moved without a note of that: by an older version, or by an import. */
  const moved = new Set<string>();
  /** When each record was last deleted, by its list or task and its id. */
  const deletions = new Map<string, number>();
  /**
   * When each task was last written as a whole, by its first id. This removes steps that
   * other devices had added before.
   */
  const rewrites = new Map<string, number>();
  /** The task and the time of each step's last change, by the step's name. */
  const steps = new Map<string, { parent: Entry; at: number }>();

  return {
    /** Notes what a user did on a device, by what was stored there before and afterwards. */
    note(before: Texts, after: Texts, writer: Writer) {
      noteTasks(before, after, writer);
      noteCards(before, after);
      noteDeletions(readMarks(before), readMarks(after));
    },

    findFaults(texts: Texts): string[] {
      const tasks = readTasks(texts);
      const cards = readList(texts, BOARD);
      const shown = tasks.filter(
        ({ task, parent }) => !renewed.has(String(task.id)) && !parent?.previousTaskIds,
      );
      const ids = shown.map(({ task }) => task.id);
      const names = new Set([...tasks.map(({ task }) => nameOf(task)), ...cards.map(nameOf)]);
      // The fields of records that were ever deleted are not compared, since an older copy may have been put back.
      return [
        ...ids
          .filter((id, place) => ids.indexOf(id) < place && !mayStandTwice(id, tasks))
          .map((id) => `${id} stands twice`),
        ...[...made]
          .filter((name) => !gone.has(name) && !names.has(name) && !isRewritten(name))
          .map((name) => `${name} is lost`),
        ...shown.flatMap((standing) => [
          ...(standing.parent && isGone(standing.parent)
            ? []
            : findReturned(placeOf(standing), earliestDeletionOf(standing))),
          ...([standing.task, standing.parent].some((task) => task && isGone(task))
            ? []
            : findOlderFields(standing, tasks)),
        ]),
        ...cards.flatMap((card) =>
          findReturned(`${BOARD} ${card.id}`, card._boardSync?.restoredAt ?? 0),
        ),
        ...cards.flatMap((card) => {
          if (gone.has(nameOf(card))) return [];
          return CARD_FIELDS.flatMap((field) =>
            findOlder(`${card.id} ${field}`, describe(card[field])),
          );
        }),
      ];
    },
  };

  function noteTasks(before: Texts, after: Texts, { now, isOld, isChange }: Writer) {
    const [had, has] = [readTasks(before), readTasks(after)];
    const former = new Map(had.map((standing) => [standing.task.id, standing]));
    const stood = new Map(had.map((standing) => [placeOf(standing), standing]));
    const next = new Map(has.map((standing) => [standing.task.id, standing]));
    const stands = new Set(has.map(placeOf));
    for (const standing of has) {
      const { task, parent } = standing;
      // A task that was cancelled and restored twice has its steps twice as well, and either copy may get the edits.
      if ((parent ?? task).previousTaskIds) renewed.add(String(task.id));
      // After a crash, a task may stand in two lists, and its steps as well.
      const copy = had.find(
        (other) => other.home === standing.home && placeOf(other) === placeOf(standing),
      );
      const known = copy ?? stood.get(placeOf(standing)) ?? former.get(task.id);
      const isMoved = !known || placeOf(known) !== placeOf(standing);
      const isSame = !isMoved && withoutPlace(known.task) === withoutPlace(task);
      // Without notes, a newer time alone makes all fields of a record win over others in a merge.
      if (isSame && !(isOld && known.task.updatedAt !== task.updatedAt)) continue;
      if (isChange && !isChange(task)) continue;
      const at = toTime(task.updatedAt);
      // An import dates the fields of a task that was moved before just before the task itself.
      const changedAt = isOld ? readEdits(task).rest : at;
      if (isOld && isMoved) moved.add(String(task.id));
      made.add(nameOf(task));
      if (parent) steps.set(nameOf(task), { parent, at });
      else steps.delete(nameOf(task));
      if (isOld) {
        // If an older version restores a task under another id, nothing connects it with its former copies.
        const rewrittenAt = task.previousTaskIds ? Number.POSITIVE_INFINITY : at;
        const id = firstIdOf(task);
        rewrites.set(id, Math.max(rewrittenAt, rewrites.get(id) ?? 0));
      }
      const values = describeTask(standing);
      const formerValues = known && describeTask(known);
      // After a crash, an older copy may stand in the list to which the user moves the task. But a note that has only
      // gone tells of no move: the first edit after an older version's write drops all former notes.
      const movedAt = getHomeNote(task);
      const isPutBack = movedAt !== undefined && movedAt !== getHomeNote(known?.task);
      for (const [field, value] of Object.entries(values)) {
        if (isOld || value !== formerValues?.[field] || (field === 'home' && isPutBack))
          addVersion(`${task.id} ${field}`, {
            at: field === 'home' ? at : changedAt,
            value,
            home: values.home,
          });
      }
    }
    const added = has.filter(({ task }) => !former.has(task.id)).map(({ task }) => nameOf(task));
    for (const standing of had) {
      const { task } = standing;
      if (stands.has(placeOf(standing)) && !hasLeftCopy(standing, has)) continue;
      const there = next.get(task.id);
      const isRenewed = added.includes(nameOf(task));
      if (isRenewed) renewed.add(String(task.id));
      else if (!there || stood.has(placeOf(there))) {
        gone.add(nameOf(task));
        // Steps that other devices have added to the task are gone with it.
        rewrites.set(firstIdOf(task), Number.POSITIVE_INFINITY);
        if (isChange) forgetMoves(String(task.id));
      }
      const parent = standing.parent && next.get(standing.parent.id)?.task;
      const deletedAt = standing.parent ? toTime(parent?.updatedAt) : now;
      if (now && deletedAt && !isRenewed) deletions.set(placeOf(standing), deletedAt);
    }
  }

  /**
   * Whether a step was deleted from one of two copies of its task. After a crash, the task may stand in two lists, and
   * only the copy that was moved last stays.
   */
  function hasLeftCopy({ task, home, parent }: Standing, next: readonly Standing[]): boolean {
    const list = next.filter((standing) => standing.home === home);
    const isIn = (id: TaskId) => list.some((standing) => standing.task.id === id);
    return parent !== undefined && isIn(parent.id) && !isIn(task.id);
  }

  /**
   * If an import lacks a task or step that was once moved, this device also forgets the move. So it may return from
   * another device to the task whose step it was before.
   */
  function forgetMoves(id: string) {
    for (const place of deletions.keys()) {
      if (place.endsWith(` ${id}`) && !place.startsWith('nefo-')) deletions.delete(place);
    }
  }

  function noteCards(before: Texts, after: Texts) {
    const former = new Map(readList(before, BOARD).map((card) => [card.id, card]));
    const cards = readList(after, BOARD);
    for (const card of cards) {
      made.add(nameOf(card));
      const clocks = former.get(card.id)?._boardSync?.fields;
      for (const field of CARD_FIELDS) {
        const at = card._boardSync?.fields[field]?.at;
        if (!at || at === clocks?.[field]?.at) continue;
        addVersion(`${card.id} ${field}`, { at, value: describe(card[field]) });
      }
    }
    for (const card of former.values()) {
      // The window may have crashed half-way, before the card left the board or got its mark.
      const isThere = cards.some(({ id }) => id === card.id);
      const [old, mark] = [before, after].map((texts) =>
        readMarks(texts).get(`${BOARD} ${card.id}`),
      );
      if (!isThere || mark !== old) gone.add(nameOf(card));
    }
  }

  function noteDeletions(before: ReadonlyMap<string, string>, after: ReadonlyMap<string, string>) {
    for (const [name, at] of after) {
      if (before.get(name) !== at)
        deletions.set(name, Math.max(toTime(at), deletions.get(name) ?? 0));
    }
    for (const name of before.keys()) if (!after.has(name)) deletions.delete(name);
  }

  /**
   * The time from which on a deletion removes a task or step as it is. A device whose clock is behind a record's
   * last change dates its own change just after that. So two devices may delete and edit a step in the same
   * millisecond, and then either of them may win.
   */
  function earliestDeletionOf({ task, parent }: Standing): number {
    return toTime(task.updatedAt) + (parent ? 1 : 0);
  }

  function findReturned(name: string, changedAt: number): string[] {
    const deletedAt = deletions.get(name);
    return deletedAt && deletedAt >= changedAt ? [`${name} has returned`] : [];
  }

  function addVersion(name: string, version: Version) {
    versions.set(name, [...(versions.get(name) ?? []), version]);
  }

  /**
   * Older versions gave the same id to steps of different tasks. So if no copy of a step notes that it was moved,
   * a merge can't know that it is the same step.
   */
  function mayStandTwice(id: TaskId, tasks: readonly Standing[]): boolean {
    const copies = tasks.filter(({ task }) => task.id === id);
    return (
      moved.has(String(id)) &&
      copies.every(({ task, parent }) => parent && !('home' in Object(task._edits?.fields)))
    );
  }

  function isGone(entry: Entry): boolean {
    return gone.has(nameOf(entry)) || renewed.has(String(entry.id));
  }

  function isRewritten(name: string): boolean {
    const step = steps.get(name);
    if (!step) return false;
    // If its task became a step, the step went along to the next task.
    const parents = (versions.get(`${step.parent.id} home`) ?? []).map(({ value }) => value);
    // A deleted task takes its steps along.
    return (
      gone.has(nameOf(step.parent)) ||
      [firstIdOf(step.parent), ...parents].some((id) => (rewrites.get(id) ?? 0) >= step.at)
    );
  }

  function findOlderFields(standing: Standing, tasks: readonly Standing[]): string[] {
    const { task } = standing;
    const copies = tasks.filter((other) => other !== standing && other.task.id === task.id);
    return Object.entries(describeTask(standing)).flatMap(([field, value]) => {
      // Of a step that may stand twice, only one copy may have got the edits.
      const isEdited = (copy: Standing) =>
        !findOlder(`${task.id} ${field}`, describeTask(copy)[field] ?? '').length;
      if (mayStandTwice(task.id, tasks) && copies.some(isEdited)) return [];
      // If the step was deleted with a task in which it stood since its last edit, that edit went with it. Then it
      // came back from another device, which had not heard of the deletion, or had moved the step elsewhere.
      const moves = (versions.get(`${task.id} home`) ?? []).map(({ value }) => value);
      const { home = '' } = latestOf(`${task.id} ${field}`)[0] ?? {};
      const homes = [home, ...moves.slice(Math.max(0, moves.lastIndexOf(home)))];
      if (homes.some((home) => rewrites.get(home) === Number.POSITIVE_INFINITY)) return [];
      if (field === 'home' && mayStandElsewhere(task, home)) {
        // Even so, it stands in one of the places that it has had.
        return moves.some((known) => listHomes(known, tasks).includes(value))
          ? []
          : [`${task.id} stands in ${value}, where nobody has put it`];
      }
      return findOlder(
        `${task.id} ${field}`,
        value,
        field === 'home' ? (home) => listHomes(home, tasks) : undefined,
      );
    });
  }

  /** Whether a task or step may stand in another place than `home`, to which it was moved last. */
  function mayStandElsewhere({ id, subtasks }: Task, home: string): boolean {
    const moves = versions.get(`${id} home`) ?? [];
    const isBack = moves.filter(({ value }) => value === home).length > 1;
    const movedAt = Math.max(...moves.map(({ at }) => at));
    const isEditedLater = TASK_FIELDS.some((field) =>
      versions.get(`${id} ${field}`)?.some(({ at }) => at > movedAt),
    );
    return (
      // If two devices put two tasks into each other, only the later move can hold.
      subtasks?.some((step) => String(step.id) === home) ||
      // An older version has written that task since, and removed the step, which it didn't know.
      (rewrites.get(home) ?? 0) >= movedAt ||
      // The task to which the step was moved got another id meanwhile.
      renewed.has(home) ||
      // A merge dates a step's departure from its task just after the step's last edit. So the step returns to this
      // task only if the device that moved it back knew that edit.
      (isBack && isEditedLater)
    );
  }

  /**
   * Where a step may stand that was last put into the task `home`. If that task became a step itself on another
   * device, the two stand side by side, and the step stays there when its former task moves on.
   */
  function listHomes(home: string, tasks: readonly Standing[]): string[] {
    const parent = tasks.find(({ task }) => String(task.id) === home)?.parent;
    const former = (versions.get(`${home} home`) ?? []).map(({ value }) => value);
    const parents = former.filter((value) => !TASK_LISTS.includes(value));
    return [parent ? String(parent.id) : home, ...parents];
  }

  /** The latest versions of a field. There are several if devices changed it in the same moment. */
  function latestOf(name: string): Version[] {
    const known = versions.get(name) ?? [];
    const latest = Math.max(...known.map(({ at }) => at));
    return known.filter(({ at }) => at === latest);
  }

  function findOlder(name: string, value: string, resolve = (value: string) => [value]): string[] {
    const values = latestOf(name).flatMap(({ value }) => resolve(value));
    if (!values.length || values.includes(value)) return [];
    return [`${name} is ${value} in the place of ${values.join(' or ')}`];
  }
}

/** The first id of a task, which gets another one whenever it is cancelled or restored. */
const firstIdOf = ({ id, previousTaskIds }: Task) => String(previousTaskIds?.[0] ?? id);

const nameOf = ({ text, content }: Partial<Entry>) => (text ?? content ?? '').split(' ')[0] ?? '';

const getHomeNote = (task?: Task) => task?._edits?.fields?.home;

const toTime = (text: string | undefined) => Date.parse(text ?? '') || 0;

/** A task without the fields that a drag writes, since it moves many tasks and edits none of them. */
const withoutPlace = ({ order, orderUpdatedAt, updatedAt, _edits, subtasks, ...task }: Task) =>
  JSON.stringify(task);

const describe = (value: unknown): string => JSON.stringify(value || null);

const placeOf = ({ task, home, parent }: Standing) => `${parent?.id ?? home} ${task.id}`;

function describeTask(standing: Standing): Record<string, string> {
  const { task, home, parent } = standing;
  const fields = TASK_FIELDS.map((field) => [field, describe(task[field])]);
  return { ...Object.fromEntries(fields), home: String(parent?.id ?? home) };
}

const readList = (texts: Texts, key: string): Entry[] => JSON.parse(texts.get(key) ?? '[]');

/** When records were deleted, by their list and id. */
function readMarks(texts: Texts): Map<string, string> {
  const lists: TombstoneMap = JSON.parse(texts.get('nefo-deleted-ids') ?? '{}');
  return new Map(
    Object.entries(lists).flatMap(([key, ids]) =>
      Object.entries(ids).map(([id, at]) => [`${key} ${id}`, at] as const),
    ),
  );
}

/** All tasks and their steps. */
export const readTasks = (texts: Texts): Standing[] =>
  TASK_LISTS.flatMap((home) =>
    readList(texts, home).flatMap((task) => [
      { task, home },
      ...(task.subtasks ?? []).map((step) => ({ task: step as Entry, home, parent: task })),
    ]),
  );
