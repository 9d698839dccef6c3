/*
 * Pins the rules by which the synced values of two devices become one, by running
 * `mergeSyncedValues` on small hand-made snapshots. Helpers build these with times given in
 * minutes, so that a row shows which edit came later. The table merges each pair in both
 * directions, as both devices have to end with the same values. The tests after it cover several
 * merges in a row, records that can't be read, and a cloud that sent only a part. Records from
 * `task` carry no notes of their edits, while those from `edit` do, and the expected results
 * depend on that.
 */
import { expect, test } from 'vitest';
import { noteEdits } from '../../records/editTimes';
import { stringifyList } from '../../records/stringifyList';
import { stampBoardItem } from '../../utils/boardSync';
import { findKeysToUpload } from '../known/findKeysToUpload';
import type { SyncedValues } from './buildMergePlan';
import { mergeSyncedValues } from './mergeSyncedValues';

/**
 * Months count from 0, so 8 is September. The times lie within one hour, so the minute alone tells
 * which edit is later.
 */
const at = (minute: number) => new Date(Date.UTC(2026, 8, 18, 8, minute)).toISOString();
/**
 * `fields` come last and can replace anything, even the id. Without notes, a record counts as
 * changed as a whole at its `updatedAt`. Its `order` is the id unless given, so task 1 stands
 * before task 2.
 */
const task = (id: number, minute: number, fields: object = {}) => ({
  id,
  text: `Task ${id}`,
  order: id,
  updatedAt: at(minute),
  ...fields,
});
const tasks = (...list: object[]) => ({ 'nefo-tasks': list });
/**
 * JSON.parse creates a real member even for the id `__proto__`, whereas assigning to that name
 * would add none. Two of these results can't be spread into one snapshot, as the second would
 * replace the first one's `nefo-deleted-ids`.
 */
const deleted = (key: string, id: number | string, minute: number) => ({
  'nefo-deleted-ids': { [key]: JSON.parse(`{"${id}":"${at(minute)}"}`) },
});
/**
 * Without a value, only the time of the change is left, which is how a row says that the key was
 * deleted. The test is for undefined, so that a setting of `false` is still passed on. Times are
 * numbers here, but ISO texts in `deleted`.
 */
const changed = (key: string, minute: number, value?: unknown) => ({
  ...(value !== undefined && { [key]: value }),
  'nefo-sync-meta': { [key]: Date.parse(at(minute)) },
});

/** As a device with an account stores an edit, with a note of what it changed. */
const edit = (known: object, minute: number, fields: object, moved?: string[]) =>
  noteEdits(known, { ...known, ...fields, updatedAt: at(minute) }, moved);
/**
 * The list must hold exactly one record, but only the given fields of it are compared.
 */
const holding = (fields: object) => [expect.objectContaining(fields)];
/**
 * Rows derive both versions from this one, so that the notes name just what differs from it. For
 * example, `edit(tea, 5, { subtasks: [] })` deletes both steps at minute 5. Against it, step 2
 * with an edit at 4 stays away, while step 3 with an edit at 6 returns.
 */
const tea = task(1, 1, { text: 'Tea', done: false, subtasks: [task(2, 1), task(3, 1)] });
const [two, three, four] = [task(2, 1), task(3, 1), task(4, 2, { order: 2 })];
const made = { ...two, createdAt: at(0) };
/**
 * Passing `home` as moved notes that the step itself came to another place at minute 5, which a
 * changed `order` alone would not tell.
 */
const subtasks = [edit(made, 5, { order: 0 }, ['home'])];
const filled = { ...tea, createdAt: at(0), subtasks };
const archived = { archivedAt: at(5), createdAt: at(0) };
const action = (id: number, done = false) => ({ id, title: `Action ${id}`, done });
/**
 * Actions have no `updatedAt`, so the notes of the menu around them must tell when each one
 * changed. Where two devices changed this menu, the tick of action 1 and the new action 3 survive
 * from minute 4, while action 2 goes, as it was removed at minute 5.
 */
const menu = { id: 'm', title: 'A', items: [action(1), action(2)], updatedAt: at(1) };

const shared = { id: 7, type: 'text', content: 'Tea', createdAt: at(0), updatedAt: at(0) };
const card = stampBoardItem(undefined, shared, Date.parse(at(0)));
/**
 * Its content is that of `card`; only the stamp differs. The restoring at minute 9 comes after the
 * deletion at minute 5 that the rows set against it.
 */
const restored = stampBoardItem(card, card, Date.parse(at(9)), { restore: true });
const cycle = { startDate: '2026-09-01', updatedAt: at(1) };

// Each row has a rule, the values here, those there, and the merged ones. Where different fields
// were edited, the version of minute 5 is the later one and has `done` and `text`; `dueDate` comes
// from the other, whose note of minute 4 is newer than minute 1. The result equals neither
// version, so it is dated one millisecond after minute 5. Where two devices added steps, step 5
// goes in behind step 3, its neighbour in its own version, and the steps are numbered 0, 1 and 2.
test.each<[string, SyncedValues, SyncedValues, SyncedValues]>([
  [
    'of two edits the later one stays, with the earliest creation',
    tasks(task(1, 5, { text: 'Tea', createdAt: at(3) })),
    tasks(task(1, 4, { createdAt: at(2) })),
    tasks(task(1, 5, { text: 'Tea', createdAt: at(2) })),
  ],
  [
    'of two edits of one moment the longer one stays',
    tasks(task(1, 5, { text: 'Tea' })),
    tasks(task(1, 5, { text: 'Coffee' })),
    tasks(task(1, 5, { text: 'Coffee' })),
  ],
  [
    'a step that was ticked while its task was renamed stays ticked, and an added one goes',
    tasks(task(1, 5, { text: 'Tea', subtasks: [task(2, 1)] })),
    tasks(task(1, 4, { subtasks: [task(3, 4), task(2, 4, { done: true })] })),
    tasks(...holding({ text: 'Tea', subtasks: [task(2, 4, { done: true })] })),
  ],
  [
    'edits of different fields both stay, in a record that is newer than both',
    tasks(edit(tea, 4, { dueDate: '2026-10-01' })),
    tasks(edit(edit(tea, 2, { text: 'Coffee' }), 5, { done: true })),
    tasks(
      ...holding({
        text: 'Coffee',
        done: true,
        dueDate: '2026-10-01',
        updatedAt: at(5).replace('.000', '.001'),
      }),
    ),
  ],
  [
    'a version that notes nothing has changed the whole record',
    tasks(edit(tea, 4, { text: 'Coffee' })),
    tasks({ ...edit(tea, 3, { text: 'Milk' }), done: true, updatedAt: at(5) }),
    tasks(...holding({ text: 'Milk', done: true, updatedAt: at(5) })),
  ],
  [
    'damaged notes hold up nothing',
    tasks({
      ...tea,
      _edits: { at: Date.parse(at(1)), rest: 'x', fields: { text: 9e99, home: {} } },
    }),
    tasks(edit(tea, 5, { done: true })),
    tasks(...holding({ text: 'Tea', done: true })),
  ],
  [
    'steps that two devices added both stay, and a deleted one goes',
    tasks(edit(tea, 4, { subtasks: [two, three, { ...four, id: 5 }] })),
    tasks(edit(tea, 5, { subtasks: [three, four] })),
    tasks(...holding({ subtasks: [{ ...three, order: 0 }, { ...four, id: 5, order: 1 }, four] })),
  ],
  [
    'a deleted step returns only if it was edited later',
    tasks(edit(tea, 5, { subtasks: [] })),
    tasks(
      edit(tea, 6, { subtasks: [edit(two, 4, { done: true }), edit(three, 6, { text: 'Milk' })] }),
    ),
    tasks(...holding({ subtasks: holding({ text: 'Milk' }) })),
  ],
  [
    'a step that became a task stands only there, with what was changed in its old place',
    tasks(edit(tea, 5, { subtasks: [two] }), edit(three, 5, { order: 0 }, ['home'])),
    tasks(edit(tea, 6, { subtasks: [two, edit(three, 6, { done: true })] })),
    tasks(expect.objectContaining({ done: true }), expect.objectContaining({ subtasks: [two] })),
  ],
  [
    'a step that an older version moved once more, which notes nothing, stands only there',
    tasks({ ...tea, subtasks: [edit(made, 4, { text: 'Milk' })] }, task(5, 6)),
    tasks(
      { ...tea, subtasks: [] },
      task(5, 6, { subtasks: [{ ...edit(made, 5, {}, ['home']), updatedAt: at(6) }] }),
    ),
    tasks(
      ...holding({ id: 1, subtasks: [] }),
      expect.objectContaining({ id: 5, subtasks: holding({ id: 2, text: 'Task 2' }) }),
    ),
  ],
  [
    'a task that was put away meanwhile gets the edits, and stays there',
    {
      'nefo-archived-tasks': [edit({ ...tea, createdAt: at(0) }, 5, archived)],
      ...deleted('nefo-tasks', 1, 5),
    },
    tasks(edit({ ...tea, createdAt: at(0) }, 4, { text: 'Coffee' })),
    { 'nefo-archived-tasks': holding({ text: 'Coffee', archivedAt: at(5) }), 'nefo-tasks': [] },
  ],
  [
    'a task that two devices put into different lists keeps a step that was moved into it',
    { 'nefo-archived-tasks': [edit(filled, 5, archived)], ...deleted('nefo-tasks', 1, 5) },
    {
      'nefo-cancelled-tasks': [edit(filled, 6, { text: 'Milk' }, ['home'])],
      ...deleted('nefo-tasks', 1, 6),
    },
    { 'nefo-archived-tasks': [], 'nefo-cancelled-tasks': holding({ text: 'Milk', subtasks }) },
  ],
  [
    'a step stays whose task became a step on one device and was changed on the other',
    {
      ...tasks(
        edit(filled, 5, { subtasks: [edit(made, 5, {}, ['home']), edit(three, 5, {}, ['home'])] }),
      ),
      ...deleted('nefo-tasks', 2, 5),
    },
    {
      ...tasks(edit({ ...made, subtasks: [three] }, 9, { text: 'Milk' })),
      'nefo-archived-tasks': [edit({ ...filled, subtasks: [] }, 8, archived)],
      ...deleted('nefo-tasks', 1, 8),
    },
    {
      'nefo-tasks': [],
      'nefo-archived-tasks': holding({
        subtasks: [expect.objectContaining({ text: 'Milk' }), expect.objectContaining({ id: 3 })],
      }),
    },
  ],
  [
    'a cancelled task that was then put into another stands beside it if that one became a step',
    {
      ...tasks({ ...made, subtasks: [edit({ ...three, createdAt: at(0) }, 5, {}, ['home'])] }),
      ...deleted('nefo-tasks', 3, 5),
    },
    {
      ...tasks(edit({ ...tea, subtasks: [] }, 8, { subtasks: [edit(made, 8, {}, ['home'])] })),
      'nefo-cancelled-tasks': [edit({ ...three, createdAt: at(0) }, 4, { cancelledAt: at(4) })],
      ...deleted('nefo-tasks', 2, 8),
    },
    {
      ...tasks(
        ...holding({
          subtasks: [expect.objectContaining({ id: 2 }), expect.objectContaining({ id: 3 })],
        }),
      ),
      'nefo-cancelled-tasks': [],
    },
  ],
  [
    'of two tasks that were put into each other, both stay, as they were moved last',
    { ...tasks(edit(tea, 9, { subtasks })), ...deleted('nefo-tasks', 2, 5) },
    {
      ...tasks(edit(made, 9, { subtasks: [edit({ ...tea, subtasks: [] }, 6, {}, ['home'])] })),
      ...deleted('nefo-tasks', 1, 6),
    },
    tasks(...holding({ id: 2, subtasks: holding({ id: 1 }) })),
  ],
  [
    'actions of a menu that two devices changed both stay',
    {
      'nefo-neuro-menu-v5': [edit(menu, 4, { items: [action(1, true), action(2), action(3)] })],
    },
    { 'nefo-neuro-menu-v5': [edit(menu, 5, { title: 'B', items: [action(1), action(4)] })] },
    {
      'nefo-neuro-menu-v5': holding({
        title: 'B',
        items: [action(1, true), action(3), action(4)],
      }),
    },
  ],
  [
    'steps that differ only in when they came to their place have the later time everywhere',
    tasks(task(1, 5, { subtasks: [task(2, 1, { orderUpdatedAt: at(1) })] })),
    tasks(task(1, 5, { subtasks: [task(2, 1, { orderUpdatedAt: at(2) })] })),
    tasks(task(1, 5, { subtasks: [task(2, 1, { orderUpdatedAt: at(2) })] })),
  ],
  [
    'a task that differs only in a step gets the same time on both devices',
    tasks(task(1, 5, { subtasks: [task(2, 4, { done: true })] })),
    tasks(task(1, 5, { subtasks: [task(2, 1)] })),
    tasks(...holding({ subtasks: [task(2, 4, { done: true })] })),
  ],
  [
    'a deleted task stays away',
    tasks(task(1, 4), task(2, 1)),
    { ...tasks(task(2, 1)), ...deleted('nefo-tasks', 1, 5) },
    tasks(task(2, 1)),
  ],
  [
    'a task comes back that was changed after its deletion',
    tasks(task(1, 6)),
    deleted('nefo-tasks', 1, 5),
    tasks(task(1, 6)),
  ],
  [
    'a task that was restored and deleted again stays away',
    { ...tasks(task(1, 6), task(2, 1)), ...deleted('nefo-tasks', 1, 5) },
    { ...tasks(task(2, 1)), ...deleted('nefo-tasks', 1, 7) },
    tasks(task(2, 1)),
  ],
  [
    'an id may be any word',
    tasks(task(1, 4, { id: '__proto__' }), task(2, 4, { id: 'constructor' })),
    deleted('nefo-tasks', '__proto__', 5),
    tasks(task(2, 4, { id: 'constructor' })),
  ],
  [
    'two tasks that share an id both stay',
    tasks(task(1, 5)),
    tasks(task(1, 5), task(1, 5, { text: 'Tea' })),
    tasks(task(1.001, 5, { order: 1, text: 'Tea' }), task(1, 5)),
  ],
  [
    'a task that became a step is no task any more',
    tasks(task(1, 4), task(2, 1)),
    tasks(task(2, 5, { subtasks: [task(1, 5)] })),
    tasks(task(2, 5, { subtasks: [task(1, 5)] })),
  ],
  [
    'a task that was put away and then renamed elsewhere stands only where it was renamed',
    { 'nefo-archived-tasks': [task(1, 4, { createdAt: at(0) })], ...deleted('nefo-tasks', 1, 4) },
    tasks(task(1, 5, { createdAt: at(0), text: 'Tea' })),
    { 'nefo-archived-tasks': [], ...tasks(task(1, 5, { createdAt: at(0), text: 'Tea' })) },
  ],
  [
    'tasks stand as they were moved last, also one that was renamed after that',
    tasks(task(1, 5, { order: 1, orderUpdatedAt: at(5) }), task(2, 5, { order: 0 })),
    tasks(task(1, 6, { order: 0, text: 'Tea' }), task(2, 1, { order: 0 })),
    tasks(task(2, 5, { order: 0 }), task(1, 6, { order: 1, orderUpdatedAt: at(5), text: 'Tea' })),
  ],
  [
    'records of older versions without ids or places keep their order',
    {
      'nefo-reframer-thoughts-v7': [
        { neg: 'B', pos: 'C' },
        { id: 'a', neg: 'A', pos: 'B' },
      ],
    },
    { 'nefo-reframer-thoughts-v7': [{ neg: 'B', pos: 'C' }] },
    {
      'nefo-reframer-thoughts-v7': [
        { neg: 'B', pos: 'C', order: 0 },
        { id: 'a', neg: 'A', pos: 'B', order: 1 },
      ],
    },
  ],
  [
    'a deleted card waits among those that can be restored',
    { 'nefo-pasteboard': [card] },
    deleted('nefo-pasteboard', 7, 5),
    { 'nefo-pasteboard': [], 'nefo-board-recovery': [{ ...card, thoughts: [] }] },
  ],
  [
    'a card that was restored stays, also where its deletion is still known',
    { 'nefo-pasteboard': [restored] },
    { 'nefo-board-recovery': [card], ...deleted('nefo-pasteboard', 7, 5) },
    { 'nefo-pasteboard': [{ ...restored, thoughts: [] }] },
  ],
  [
    'a card that was deleted for good cannot be restored',
    { 'nefo-board-recovery': [{ ...card, updatedAt: at(9) }], ...deleted('nefo-pasteboard', 7, 5) },
    deleted('nefo-board-recovery', 7, 6),
    { 'nefo-board-recovery': [] },
  ],
  [
    'bare texts are one choice, and the later one stays',
    changed('nefo-recent-archive-searches', 5, ['a']),
    changed('nefo-recent-archive-searches', 4, ['b', 'c']),
    { 'nefo-recent-archive-searches': ['a'] },
  ],
  [
    'a preset that was deleted anywhere is deleted',
    changed('nefo-deleted-presets', 5, ['b']),
    changed('nefo-deleted-presets', 4, ['b', 'a']),
    { 'nefo-deleted-presets': ['a', 'b'] },
  ],
  [
    'a tag that was taken back does not return',
    changed('nefo-reframer-active-tags-v2', 5, ['a']),
    changed('nefo-reframer-active-tags-v2', 4, ['a', 'b']),
    { 'nefo-reframer-active-tags-v2': ['a'] },
  ],
  [
    'tabs of older versions all stay',
    { 'nefo-pasteboard-tabs': ['B'] },
    { 'nefo-pasteboard-tabs': ['A'] },
    { 'nefo-pasteboard-tabs': expect.objectContaining({ tabs: ['A', 'B'] }) },
  ],
  [
    'a list of tabs that was deleted stays away',
    changed('nefo-pasteboard-tabs', 4, ['A']),
    changed('nefo-pasteboard-tabs', 5),
    { 'nefo-pasteboard-tabs': null },
  ],
  [
    'a cycle that was never set resets none',
    { 'nefo-cycle': cycle },
    changed('nefo-cycle', 5, { cycleLength: 28, updatedAt: at(5) }),
    { 'nefo-cycle': cycle },
  ],
  [
    'a cycle that was deleted stays away',
    { 'nefo-cycle': cycle, ...changed('nefo-cycle', 1) },
    changed('nefo-cycle', 5),
    { 'nefo-cycle': null },
  ],
  [
    'the later choice of a setting stays',
    changed('nefo-brain-solo-mode', 5, false),
    changed('nefo-brain-solo-mode', 4, true),
    { 'nefo-brain-solo-mode': false },
  ],
  [
    'of two settings without a time every device keeps the same',
    { 'nefo-xp-multiplier': 1 },
    { 'nefo-xp-multiplier': 0.6 },
    { 'nefo-xp-multiplier': 0.6 },
  ],
  [
    'a new device takes the settings of the others',
    {},
    { 'nefo-xp-multiplier': 1 },
    { 'nefo-xp-multiplier': 1 },
  ],
])('%s', (_rule, here, there, merged) => {
  const one = mergeSyncedValues(here, there);
  // Keys that a row doesn't name are filled in from the result itself, so they are not checked. A
  // row that wants a list to be empty or a setting to be gone has to say so, as those with `[]` or
  // null do.
  expect(one).toEqual({ ...one, ...merged });
  // The other device sees the same pair with the sides swapped. If it got another result, the two
  // would never agree.
  expect(mergeSyncedValues(there, here)).toEqual(one);
});

// The step leaves its task at minute 2 and returns at minute 8, and this device hears of both
// moves one after the other. Its own edit of the step at minute 5 is later than the first move but
// earlier than the second. So the step must end up in task 1 alone, which keeps its own `done` of
// minute 9.
test('a step that was moved out of its task and back stays there, also where it was edited meanwhile', () => {
  const milk = edit(made, 5, { text: 'Milk' });
  const here = tasks(edit({ ...tea, subtasks: [milk] }, 9, { done: true }));
  const left = tasks({ ...tea, subtasks: [], updatedAt: at(2) }, { ...made, updatedAt: at(2) });
  const back = tasks({ ...tea, subtasks: [{ ...made, updatedAt: at(8) }], updatedAt: at(8) });
  const merged = mergeSyncedValues(mergeSyncedValues(here, left), {
    ...back,
    ...deleted('nefo-tasks', 2, 8),
  });
  expect(merged['nefo-tasks']).toMatchObject([{ id: 1, done: true, subtasks: [{ id: 2 }] }]);
});

// Step 4 is known here only inside task 1 when that task arrives as a step of task 5, without step
// 4. The second merge then brings the older move of minute 6, which made step 4 a task. It must
// stand as a task exactly once, ahead of task 5, as its `order` is 2 and that of task 5 is 5.
test('a step that was moved out of its task stays there, also if this task became a step meanwhile', () => {
  const longer = edit(tea, 2, { subtasks: [four] });
  const nested = edit({ ...tea, subtasks: [] }, 9, {}, ['home']);
  const there = { ...tasks(task(5, 9, { subtasks: [nested] })), ...deleted('nefo-tasks', 1, 9) };
  const moved = tasks(edit(longer, 6, { subtasks: [] }), edit(four, 6, {}, ['home']));
  const merged = mergeSyncedValues(mergeSyncedValues(tasks(longer), there), moved);
  expect(merged['nefo-tasks']).toMatchObject([{ id: 4 }, { id: 5, subtasks: [{ id: 1 }] }]);
});

// In the second order, `milk` and `done` become one record first, dated just after minute 6.
// `coffee` is older than that as a whole, but its text was changed at minute 5, the same moment as
// the other text. The tie is decided field by field, so the longer Coffee still wins and `done`
// stays.
test('of two edits of one moment the same one stays, whichever device syncs first', () => {
  const coffee = tasks(edit(tea, 5, { text: 'Coffee' }));
  const milk = tasks(edit(tea, 5, { text: 'Milk' }));
  const done = tasks(edit(tea, 6, { done: true }));
  for (const [first = {}, ...others] of [
    [coffee, milk, done],
    [milk, done, coffee],
  ]) {
    // The function can't be handed to `reduce` directly. It would get the index as its third
    // argument, and from the second step on this would count as true, as if the cloud had sent
    // only a part.
    const merged = others.reduce<SyncedValues>(
      (known, next) => mergeSyncedValues(known, next),
      first,
    );
    expect(merged['nefo-tasks']).toMatchObject([{ text: 'Coffee', done: true }]);
  }
});

// A text that is an object and a bare string in a list of records are both unreadable as tasks.
// The lists are compared after `stringifyList`, because the rule is about what gets stored, not
// about what the app shows.
test('what no version can read stays stored, whichever device it came from', () => {
  const strange = { id: 2, order: 2, text: { a: 1 } };
  const here = tasks(task(1, 5), strange);
  const there = tasks(task(1, 5));
  for (const merged of [mergeSyncedValues(here, there), mergeSyncedValues(there, here)]) {
    expect(JSON.parse(stringifyList(merged['nefo-tasks']))).toContainEqual(strange);
  }
  const junk = { 'nefo-tasks': [task(1, 5), 'junk'] };
  for (const merged of [mergeSyncedValues(junk, there), mergeSyncedValues(there, junk)]) {
    expect(JSON.parse(stringifyList(merged['nefo-tasks']))).toEqual([task(1, 5), 'junk']);
  }
});

// The third argument says that the other side holds only changes, so a record missing there is no
// sign of a deletion. Thoughts a, b and c stay in their order, and the new d follows them.
test('where the cloud sent only what had changed, the rest is left alone and not sent back', () => {
  const thoughts = (...ids: string[]) => ({
    'nefo-reframer-thoughts-v7': ids.map((id) => ({ id, neg: 'A', pos: 'B' })),
  });
  const { 'nefo-reframer-thoughts-v7': list } = mergeSyncedValues(
    thoughts('a', 'b', 'c'),
    thoughts('d'),
    true,
  );
  expect(list).toMatchObject([{ id: 'a' }, { id: 'b' }, { id: 'c' }, { id: 'd' }]);

  const here = { ...tasks(task(1, 5), task(2, 5)), 'nefo-cycle': cycle };
  const sent = tasks(task(2, 6));
  const merged = mergeSyncedValues(here, sent, true);
  // The result names just the keys that the cloud's part touches: `nefo-cycle` is not in it,
  // though this device has one. Within the list of tasks, task 1 is kept although it wasn't sent.
  expect(merged).toEqual({ ...tasks(task(1, 5), task(2, 6)), 'nefo-sync-meta': {} });
  // Task 1 is missing from what was sent, but this device already had it unchanged, so it is no
  // reason to upload the list. In the next case, task 2 was changed here at minute 7, after the
  // sent version of minute 6, and the key has to go up.
  expect(findKeysToUpload(merged, sent, here)).toEqual([]);
  const newer = tasks(task(1, 5), task(2, 7));
  expect(findKeysToUpload(mergeSyncedValues(newer, sent, true), sent, newer)).toEqual([
    'nefo-tasks',
  ]);
  // A device may close right after it has marked a task as deleted.
  const mark = deleted('nefo-tasks', 1, 6);
  // What was sent has no list of tasks at all, only the mark. Task 1 must go all the same, as its
  // deletion at minute 6 is later than its change at minute 5.
  expect(mergeSyncedValues(here, mark, true)).toMatchObject(tasks(task(2, 5)));
});
