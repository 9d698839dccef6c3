import type { BoardItem } from '../../app/src/records/card/boardItem';
import type { Task } from '../../app/src/records/task/task';
import type { TombstoneMap } from '../../app/src/storage/tombstones';

type Texts = ReadonlyMap<string, string>;
type Entry = Task & BoardItem;
type Version = { at: number; value: string; key: string };

const TASK_LISTS = ['nefo-tasks', 'nefo-archived-tasks', 'nefo-cancelled-tasks'];
const BOARD = 'nefo-pasteboard';
const CARD_FIELDS = ['content', 'note', 'pinned', 'partition', 'archivedAt'] as const;

/** Writes down what users did on all devices, and finds what is wrong with the result. */
export function createStory() {
  /** All that was ever made, by the names that stay in the texts. */
  const made = new Set<string>();
  /** What may be missing: it was deleted, or became a step, which follows its task. */
  const gone = new Set<string>();
  const versions = new Map<string, Version[]>();
  /** Tasks that went on under a new id. Older copies may be left elsewhere, and changed there. */
  const renewed = new Set<string>();
  /** When it was last deleted, by its list and id. */
  const deletions = new Map<string, number>();

  return {
    /**
     * What one device had stored before a user did something there, and afterwards. Without a time, its
     * window crashed or found no room.
     */
    note(before: Texts, after: Texts, now: number) {
      noteTasks(before, after, now);
      noteCards(before, after);
      noteDeletions(readMarks(before), readMarks(after));
    },

    findFaults(texts: Texts): string[] {
      const tasks = readTasks(texts);
      const cards = readList(texts, BOARD);
      const marks = readMarks(texts);
      const ids = tasks.map(({ task }) => task.id);
      const names = new Set([...tasks.map(({ task }) => nameOf(task)), ...cards.map(nameOf)]);
      // Where a record was deleted and put back, an older copy may have been at hand.
      return [
        ...ids.filter((id, place) => ids.indexOf(id) < place).map((id) => `${id} stands twice`),
        ...[...made]
          .filter((name) => !gone.has(name) && !names.has(name))
          .map((name) => `${name} is lost`),
        ...tasks.flatMap(({ key, task }) => [
          ...findReturned(`${key} ${task.id}`, toTime(task.updatedAt)),
          ...(gone.has(nameOf(task)) ? [] : findOlder(String(task.id), describe(key, task), marks)),
        ]),
        ...cards.flatMap((card) =>
          findReturned(`${BOARD} ${card.id}`, card._boardSync?.restoredAt ?? 0),
        ),
        ...cards.flatMap((card) => {
          if (gone.has(nameOf(card))) return [];
          return CARD_FIELDS.flatMap((field) =>
            findOlder(`${card.id} ${field}`, describe(BOARD, card[field])),
          );
        }),
      ];
    },
  };

  function noteTasks(before: Texts, after: Texts, now: number) {
    const [had, has] = [readTasks(before), readTasks(after)];
    const former = new Map(had.map(({ key, task }) => [`${key} ${task.id}`, withoutPlace(task)]));
    for (const { key, task } of has) {
      for (const step of task.subtasks ?? []) gone.add(nameOf(step));
      if (former.get(`${key} ${task.id}`) === withoutPlace(task)) continue;
      made.add(nameOf(task));
      addVersion(String(task.id), { at: toTime(task.updatedAt), value: describe(key, task), key });
    }
    const isAt = (tasks: typeof had, { key, task }: (typeof had)[number]) =>
      tasks.some((one) => one.key === key && one.task.id === task.id);
    const added = has.filter((entry) => !isAt(had, entry)).map(({ task }) => task);
    for (const entry of had) {
      const { key, task } = entry;
      if (isAt(has, entry) || added.some(({ id }) => id === task.id)) continue;
      const isRenewed = added.some((one) => nameOf(one) === nameOf(task));
      if (isRenewed) renewed.add(String(task.id));
      else gone.add(nameOf(task));
      if (now && !isRenewed) deletions.set(`${key} ${task.id}`, now);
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
        addVersion(`${card.id} ${field}`, { at, value: describe(BOARD, card[field]), key: BOARD });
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

  function findReturned(name: string, changedAt: number): string[] {
    const deletedAt = deletions.get(name);
    return deletedAt && deletedAt >= changedAt ? [`${name} has returned`] : [];
  }

  function addVersion(name: string, version: Version) {
    versions.set(name, [...(versions.get(name) ?? []), version]);
  }

  /** Two devices may have changed it in one moment. What left its list since was changed in vain. */
  function findOlder(name: string, value: string, marks = new Map<string, string>()): string[] {
    const known = (versions.get(name) ?? []).filter(
      ({ at, key }) => toTime(marks.get(`${key} ${name}`)) < at,
    );
    const latest = Math.max(...known.map(({ at }) => at));
    const values = known.filter(({ at }) => at === latest).map(({ value }) => value);
    if (!known.length || values.includes(value) || renewed.has(name)) return [];
    return [`${name} is ${value} in the place of ${values.join(' or ')}`];
  }
}

const nameOf = ({ text, content }: Partial<Entry>) => (text ?? content ?? '').split(' ')[0] ?? '';

const toTime = (text: string | undefined) => Date.parse(text ?? '') || 0;

/** A drag moves many tasks, and edits none of them. */
const withoutPlace = ({ order, orderUpdatedAt, updatedAt, ...task }: Task) => JSON.stringify(task);

const describe = (key: string, value: unknown): string => {
  const { text, done, partition, liked } = Object(value) as Task;
  return JSON.stringify(key === BOARD ? (value ?? null) : [key, text, done, partition, liked]);
};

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

const readTasks = (texts: Texts) =>
  TASK_LISTS.flatMap((key) => readList(texts, key).map((task) => ({ key, task })));
