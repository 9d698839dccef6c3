/*
 * Checks what a backup does to the data of this device, and whether the result holds when it is
 * then synced with another device. `BACKUP` and `HERE` share ids but differ in texts and times,
 * and `bring` combines them in one of the two modes. Many tests pass its result on to
 * `mergeSyncedValues`, because a restored record is of little use if an older deletion or edit
 * wins again at the next sync. Times are minutes relative to now, so a record at 120 comes from a
 * clock that runs ahead.
 */
import { expect, test } from 'vitest';
import { NOW } from '../../../../tests/moment';
import { noteEdits } from '../../records/editTimes';
import type { ImportMode } from '../../storage/backup';
import type { SyncedStorageKey } from '../../storage/syncKeys';
import { BOARD_KEY, stampBoardItem } from '../../utils/boardSync';
import { mergeSyncedValues } from '../merge/mergeSyncedValues';
import { combineBackup } from './combineBackup';

/** The time so many minutes from now. It may lie ahead, like another device's clock. */
const at = (minute: number) => new Date(NOW.getTime() + minute * 60_000).toISOString();
const task = (id: number, text: string, minute: number, fields: object = {}) => ({
  id,
  text,
  order: id,
  createdAt: at(-90),
  updatedAt: at(minute),
  ...fields,
});
/**
 * There is no earlier version to compare with, so the card is stamped as a new one with the given
 * time.
 */
const card = (id: number, content: string, minute: number) =>
  stampBoardItem(
    undefined,
    { id, type: 'text', content, createdAt: at(-90), updatedAt: at(minute) },
    Date.parse(at(minute)),
  );
const menu = (id: string, title: string, minute: number) => ({
  id,
  title,
  type: 'custom',
  categories: [],
  items: [],
  updatedAt: at(minute),
});

const MENUS = 'nefo-neuro-menu-v5';
const TABS = 'nefo-pasteboard-tabs';
const PAGES = 'nefo-brain-dump-page-names';
/**
 * The ids 7 and 8 matter: later tests use 7 again, as a changed step or as a task of its own.
 */
const STEPS = [task(7, 'Boil water', -60), task(8, 'Find a cup', -60)];

/** It was moved from another list, which merges can see by its notes. */
const TEA = noteEdits(task(1, 'Tea', -61), task(1, 'Tea', -60, { subtasks: STEPS }), ['home']);

/**
 * Page names carry no time of their own, so theirs stands in `nefo-sync-meta`. The cycle log has
 * its `updatedAt` inside.
 */
const BACKUP = {
  'nefo-tasks': [TEA, task(2, 'Deleted', -60)],
  [BOARD_KEY]: [card(1, 'Tea', -60), card(2, 'Deleted', -60)],
  [MENUS]: [menu('a', 'Tea', -60), menu('b', 'Deleted', -60)],
  [TABS]: { tabs: ['Tea', 'Deleted'], updatedAt: 1, _members: {} },
  [PAGES]: { work: 'Tea' },
  'nefo-cycle': { startDate: '2026-09-01', updatedAt: at(-60) },
  'nefo-sync-meta': { [PAGES]: Date.parse(at(-60)) },
  'nefo-desktop-notes-v1': [{ id: 0, text: 'Tea' }],
  'nefo-open-page-1': { draft: 'Tea' },
};

/**
 * `present: false` records a removed tab, so `Deleted` below is known as removed at minute 120,
 * later than the backup.
 */
const tab = (minute: number, order: number, present = true) => ({
  at: Date.parse(at(minute)),
  seq: Date.parse(at(minute)),
  order,
  present,
});
/** Since the backup was made, each list had one entry changed, one deleted and one added. */
const HERE = {
  'nefo-tasks': [
    task(1, 'Coffee', 120, { subtasks: [task(7, 'Grind beans', 121)] }),
    task(3, 'Added', -5),
  ],
  [BOARD_KEY]: [card(1, 'Coffee', 120), card(3, 'Added', -5)],
  [MENUS]: [menu('a', 'Coffee', 120), menu('c', 'Added', -5)],
  [TABS]: {
    tabs: ['Tea', 'Added'],
    updatedAt: Date.parse(at(120)),
    _members: { Tea: tab(-60, 0), Added: tab(-5, 1), Deleted: tab(120, 1, false) },
  },
  [PAGES]: { work: 'Coffee' },
  'nefo-cycle': { startDate: '2026-09-09', updatedAt: at(120) },
  'nefo-deleted-ids': {
    'nefo-tasks': { 2: at(120) },
    [BOARD_KEY]: { 2: at(120) },
    [MENUS]: { b: at(120) },
  },
  'nefo-sync-meta': { [PAGES]: Date.parse(at(120)) },
  'nefo-desktop-notes-v1': [{ id: 0, text: 'Coffee' }],
  'nefo-open-page-1': { draft: 'Coffee' },
};

const toTexts = (values: object) =>
  new Map(Object.entries(values).map(([key, value]) => [key, JSON.stringify(value)]));

function bring(here: object, mode: ImportMode, backup: object = BACKUP) {
  const texts = combineBackup(toTexts(backup), toTexts(here), mode, Date.now());
  // A merge returns only the texts to write, so they are laid over the present ones. For a
  // replacement, the result is taken alone.
  const stored = mode === 'merge' ? new Map([...toTexts(here), ...texts]) : texts;
  // A key may come with null instead of a text, and then reads as null.
  return Object.fromEntries([...stored].map(([key, text]) => [key, JSON.parse(text ?? 'null')]));
}

type Named = { text?: string; content?: string; title?: string; subtasks?: Named[] };
/**
 * Writes a record and its steps as one line, such as `Tea > Boil water > Find a cup`. Tasks have a
 * text, cards a content and menus a title, so one function serves all three.
 */
const name = ({ text, content, title, subtasks }: Named): string =>
  [text ?? content ?? title, ...(subtasks ?? []).map(name)].join(' > ');

// When replacing, Tea wins although Coffee is dated 120 minutes ahead. When merging, Coffee stays,
// with its newer step 7 and with step 8 from the backup. Deleted returns in both modes, against a
// deletion mark that is also ahead.
test.each<[ImportMode, Record<string, string[]>, object]>([
  [
    'overwrite',
    {
      tasks: ['Deleted', 'Tea > Boil water > Find a cup'],
      others: ['Deleted', 'Tea'],
    },
    { [PAGES]: { work: 'Tea' }, 'nefo-cycle': { startDate: '2026-09-01' } },
  ],
  [
    'merge',
    {
      tasks: ['Added', 'Coffee > Grind beans > Find a cup', 'Deleted'],
      others: ['Added', 'Coffee', 'Deleted'],
    },
    { [PAGES]: { work: 'Coffee' }, 'nefo-cycle': { startDate: '2026-09-09' } },
  ],
])(
  'records that a backup brings back (%s) stay after a sync with another device',
  (mode, lists, values) => {
    const brought = bring(HERE, mode);
    // The other device still has what the backup lacks, and may bring it back.
    const { 'nefo-deleted-ids': marks, 'nefo-sync-meta': times, ...known } = HERE;
    // Cutting each list to its first entry leaves the other device with Coffee but without Added.
    // It also keeps the old deletion marks, which must not remove the returned records again.
    const other = Object.fromEntries(
      Object.entries(known).map(([key, value]) => [
        key,
        Array.isArray(value) ? value.slice(0, 1) : value,
      ]),
    );
    const synced = mergeSyncedValues(
      { ...other, 'nefo-deleted-ids': marks, 'nefo-sync-meta': times },
      brought,
    );
    const read = (key: SyncedStorageKey) => (synced[key] as Named[]).map(name).sort();
    expect(read('nefo-tasks')).toEqual(lists.tasks);
    expect(read(BOARD_KEY)).toEqual(lists.others);
    expect(read(MENUS)).toEqual(lists.others);
    expect(synced).toMatchObject(values);
    // Tabs are checked as the backup left them, before the sync.
    const { tabs } = brought[TABS];
    expect(tabs.toSorted()).toEqual(
      mode === 'merge' ? ['Added', 'Deleted', 'Tea'] : ['Deleted', 'Tea'],
    );
    // Both sides have a note with id 0 but different texts. A merge keeps both in one note, this
    // device's text first.
    expect(brought['nefo-desktop-notes-v1'][0].text).toBe(
      mode === 'merge' ? 'Coffee\n\nTea' : 'Tea',
    );
    expect(brought['nefo-open-page-1'].draft).toBe(mode === 'merge' ? 'Coffee' : 'Tea');
  },
);

test.each<[string, SyncedStorageKey, object]>([
  ['was put away', 'nefo-archived-tasks', { archivedAt: at(-9) }],
  ['was cancelled and restored', 'nefo-tasks', { id: 9, previousTaskIds: ['1'] }],
])('a merge brings no task back that %s, or became a step', (_what, key, fields) => {
  // Task 2 of the backup lives on here as a step of Parent, so it must not appear a second time as
  // a task.
  const parent = task(3, 'Parent', -9, { subtasks: [task(2, 'Deleted', -9)] });
  // Where `key` is `nefo-tasks`, the computed property replaces the one before it, so the parent
  // has to be listed again. Task 1 is marked as deleted, but lives on in the archive or under id
  // 9, which names its former id.
  const merged = bring(
    {
      'nefo-deleted-ids': { 'nefo-tasks': { 1: at(-9), 2: at(-9) } },
      'nefo-tasks': [parent],
      [key]: [...(key === 'nefo-tasks' ? [parent] : []), task(1, 'Coffee', -8, fields)],
    },
    'merge',
  );
  const tasks = [...merged['nefo-tasks'], ...(merged['nefo-archived-tasks'] ?? [])];
  // Exactly two tasks may remain. The pattern leaves open whether Coffee has gained steps from the
  // backup.
  expect(tasks.map(name).sort()).toEqual([expect.stringMatching(/^Coffee/), 'Parent > Deleted']);
});

test('a step that became a task here keeps its later words when a merge brings its old task back', () => {
  // Id 7 is a step of Tea in the backup and a later task here. It must exist only once, so Tea
  // returns with step 8 alone.
  const merged = bring({ 'nefo-tasks': [task(7, 'Boil milk', -9)] }, 'merge');
  expect(merged['nefo-tasks'].map(name).sort()).toEqual([
    'Boil milk',
    'Deleted',
    'Tea > Find a cup',
  ]);
});

test('a merge keeps the steps that were added on either device', () => {
  const subtasks = [...STEPS, task(9, 'Warm the pot', -50)];
  // The backup's task is from minute -60, so this device's version is older in the first round and
  // newer in the second. Neither may decide about the steps.
  for (const minute of [-70, -50]) {
    // Without its first step, this device has 8 and 9 while the backup has 7 and 8. All three must
    // be there afterwards.
    const merged = bring(
      { 'nefo-tasks': [task(1, 'Tea', minute, { subtasks: subtasks.slice(1) })] },
      'merge',
    );
    const [steps] = merged['nefo-tasks'].map(name).filter((text: string) => text.startsWith('Tea'));
    expect(steps.split(' > ').sort()).toEqual(['Boil water', 'Find a cup', 'Tea', 'Warm the pot']);
  }
});

test('a backup that replaces the data is newer than the task that one of its steps became', () => {
  const here = { 'nefo-tasks': [task(1, 'Tea', -9), task(7, 'Boil milk', 120)] };
  // The earlier state plays the other device, which still has step 7 as a task dated 120 minutes
  // ahead.
  const synced = mergeSyncedValues(here, bring(here, 'overwrite'));
  const tasks = synced['nefo-tasks'] as Named[];
  expect(tasks.map(name).sort()).toEqual(['Deleted', 'Tea > Boil water > Find a cup']);
});

test('a backup that replaces the data wins over earlier edits, also where another field was changed later', () => {
  const coffee = noteEdits(TEA, { ...TEA, text: 'Coffee', updatedAt: at(120) });
  const ticked = { ...coffee, done: true, updatedAt: at(130) };
  const brought = bring({ 'nefo-tasks': [coffee] }, 'overwrite');
  // The other device ticked the task at minute 130, after the change to Coffee at 120. The text
  // must return to Tea although the whole record is newer there, while the tick stays.
  const { 'nefo-tasks': tasks } = mergeSyncedValues(
    { 'nefo-tasks': [noteEdits(coffee, ticked)] },
    brought,
  );
  expect(tasks).toContainEqual(expect.objectContaining({ text: 'Tea', done: true }));
});

test('a step that was deleted here does not return from another device when a backup replaces its task', () => {
  const subtasks = [...STEPS, task(9, 'Warm the pot', -5)];
  const shared = { ...TEA, updatedAt: at(-5), subtasks };
  // Comparing both versions notes that step 9 was removed here. The other device still holds the
  // shared version with that step.
  const here = noteEdits(shared, { ...shared, updatedAt: at(-4), subtasks: STEPS });
  const brought = bring({ 'nefo-tasks': [here] }, 'overwrite');
  const { 'nefo-tasks': tasks } = mergeSyncedValues({ 'nefo-tasks': [shared] }, brought);
  expect((tasks as Named[]).map(name)).toContain('Tea > Boil water > Find a cup');
});

test.each<ImportMode>(['merge', 'overwrite'])(
  'a step that another device has added since the backup stays after %s',
  (mode) => {
    const subtasks = [...STEPS, task(9, 'Warm the pot', -5)];
    const other = { 'nefo-tasks': [task(1, 'Tea', -5, { subtasks })] };
    // This device has never had Tea or step 9, so their absence is no deletion. That is the
    // difference from the test before, where the step had to stay away.
    const synced = mergeSyncedValues(other, bring({ 'nefo-tasks': [task(3, 'Added', -5)] }, mode));
    const tasks = synced['nefo-tasks'] as Named[];
    expect(tasks.map(name)).toContain('Tea > Boil water > Find a cup > Warm the pot');
  },
);

test.each<[ImportMode, string]>([
  ['merge', 'Tea > Boil water > Find a cup > Warm the pot > Rinse it'],
  ['overwrite', 'Tea > Boil water > Find a cup > Warm the pot'],
])('steps and thoughts that a backup holds as mere texts stay after %s', (mode, tea) => {
  // These steps and thoughts are plain strings without an id or a time.
  const backup = {
    'nefo-tasks': [
      { ...TEA, subtasks: [...STEPS, 'Warm the pot'] },
      task(2, 'Deleted', -60, { subtasks: ['Call'] }),
    ],
    [BOARD_KEY]: [{ ...card(2, 'Deleted', -60), thoughts: ['Call'] }],
  };
  const subtasks = [...STEPS, task(9, 'Rinse it', -50)];
  const here = { 'nefo-tasks': [task(1, 'Tea', -60, { subtasks })] };
  const synced = mergeSyncedValues({}, bring(here, mode, backup));
  // `name` finds no text in a plain string, so `Deleted > Call` also proves that the step was
  // turned into an object.
  expect((synced['nefo-tasks'] as Named[]).map(name).sort()).toEqual(['Deleted > Call', tea]);
  expect(synced[BOARD_KEY]).toMatchObject([{ thoughts: [{ content: 'Call' }] }]);
});
