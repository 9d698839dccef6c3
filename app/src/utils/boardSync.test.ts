/*
 * Checks that devices which edit the same cards and tabs separately end up with the same board.
 * Tables of cases build two versions from one shared start, merge them in both directions and
 * compare the results, and a random test does the same with three devices. The remaining tests
 * cover stamping, changes without stamps, deletion and odd input. Times are small numbers passed
 * in by hand, so the outcome doesn't depend on the clock.
 */
import { expect, test } from 'vitest';
import {
  type BoardSyncMetadata,
  type BoardTabList,
  isBoardItemDeleted,
  mergeBoardItem,
  mergeBoardItems,
  mergePartitionLists,
  type StoredTabList,
  stampBoardItem,
  stampBoardItems,
  stampPartitionList,
  stampRewrites,
  type TabMember,
  type TabMembers,
} from './boardSync';

type Thought = { id: string; content?: string; createdAt?: number; images?: string[] };
type Card = {
  id: number | string;
  content?: string;
  title?: string;
  pinned?: unknown;
  thoughts?: Thought[];
  createdAt?: number | string;
  updatedAt?: number | string;
  _boardSync?: BoardSyncMetadata;
};

const thought = (content: string) => ({ thoughts: [{ id: 't', content, createdAt: 5 }] });
/**
 * The stamp is 11, not 10: a card without stamps takes its `updatedAt` as revision, and a new
 * stamp must be greater. So its fields have the time 11, and edits in the tables start at 20.
 */
const shared: Card = stampBoardItem(
  undefined,
  { id: 1, content: 'Tea', pinned: 1, ...thought('Green'), updatedAt: 10 },
  10,
);
/**
 * `updatedAt` and the stamp get the same time. If `updatedAt` were later than the revision, the
 * merge would take the edit for a change without a stamp.
 */
const edit = (card: Card, changes: Partial<Card>, now: number, history = false): Card =>
  stampBoardItem(card, { ...card, ...changes, updatedAt: now }, now, { history });

// The last column lists only what differs from `shared`. An undo at 40 of an edit from 20 gets
// `at` 20 and `seq` 40, so it beats that edit but loses to one from 30. Deleting the thought at 40
// is dated 11, its last known edit, so an edit from 20 brings it back. A card with `updatedAt` 50
// but revision 11 counts as changed at 50 only where the field clocks are equal and the values
// differ. With equal clocks, 9 beats 10, because they are compared as text.
test.each<[string, Card, Card, Partial<Card>]>([
  [
    'edits of different fields are both kept',
    edit(shared, { content: 'Coffee' }, 20),
    edit(shared, { pinned: 2 }, 30),
    { content: 'Coffee', pinned: 2 },
  ],
  [
    'the later edit of a field wins',
    edit(shared, { content: 'Coffee' }, 20),
    edit(shared, { content: 'Water' }, 30),
    { content: 'Water' },
  ],
  [
    'of two edits at the same time, the greater text wins',
    edit(shared, { pinned: 9 }, 20),
    edit(shared, { pinned: 10 }, 20),
    { pinned: 9 },
  ],
  [
    'a removed field stays removed',
    edit(shared, { pinned: undefined }, 20),
    edit(shared, { content: 'Coffee' }, 30),
    { pinned: undefined, content: 'Coffee' },
  ],
  [
    'an undo wins over the change that it undoes',
    edit(edit(shared, { content: 'Coffee' }, 20), { content: 'Tea' }, 40, true),
    edit(shared, { content: 'Coffee' }, 20),
    { content: 'Tea' },
  ],
  [
    'an undo loses to a later edit on another device',
    edit(edit(shared, { content: 'Coffee' }, 20), { content: 'Tea' }, 40, true),
    edit(shared, { content: 'Water' }, 30),
    { content: 'Water' },
  ],
  [
    'a deleted thought stays deleted',
    edit(edit(shared, thought('Black'), 20), { thoughts: [] }, 40),
    edit(shared, { content: 'Coffee' }, 50),
    { thoughts: [], content: 'Coffee' },
  ],
  [
    'a deleted thought comes back if another device has edited it meanwhile',
    edit(shared, { thoughts: [] }, 40),
    edit(shared, thought('Black'), 20),
    thought('Black'),
  ],
  [
    'thoughts from the same time have the same order everywhere',
    edit(shared, { thoughts: [{ id: 'a', createdAt: 5 }, ...thought('Green').thoughts] }, 20),
    edit(shared, { thoughts: [{ id: 'B', createdAt: 5 }, ...thought('Green').thoughts] }, 30),
    {
      thoughts: [
        { id: 'a', createdAt: 5 },
        { id: 'B', createdAt: 5 },
        ...thought('Green').thoughts,
      ],
    },
  ],
  [
    'a change without a stamp wins only in the fields that it changed',
    { ...shared, content: 'Coffee', updatedAt: 50 },
    edit(shared, { pinned: 2 }, 30),
    { content: 'Coffee', pinned: 2 },
  ],
  [
    'a change without a stamp still counts after another field was stamped',
    edit({ ...shared, content: 'Coffee', updatedAt: 50 }, { pinned: 2 }, 60),
    edit(shared, { title: 'Hot' }, 30),
    { content: 'Coffee', pinned: 2, title: 'Hot' },
  ],
  [
    'a thought that is deleted after a change without a stamp stays deleted',
    edit({ ...shared, content: 'Coffee', updatedAt: 50 }, { pinned: 2 }, 60),
    edit({ ...shared, content: 'Coffee', updatedAt: 50 }, { thoughts: [] }, 70),
    { content: 'Coffee', pinned: 2, thoughts: [] },
  ],
  [
    'a removed field that is restored without a stamp is kept',
    { ...edit(shared, { pinned: undefined }, 20), pinned: 3, updatedAt: 50 },
    { ...edit(shared, { pinned: undefined }, 20), pinned: 3, updatedAt: 50 },
    { pinned: 3 },
  ],
  [
    'a field that is added to a thought without a stamp is kept',
    {
      ...shared,
      thoughts: [{ id: 't', content: 'Green', createdAt: 5, images: ['cup'] }],
      updatedAt: 50,
    },
    edit(shared, { pinned: 2 }, 30),
    { thoughts: [{ id: 't', content: 'Green', createdAt: 5, images: ['cup'] }], pinned: 2 },
  ],
])('%s', (_rule, here, there, merged) => {
  const times = { updatedAt: expect.anything(), _boardSync: expect.anything() };
  // `toEqual` ignores properties that are undefined, so a removed field may be missing from the
  // merged card.
  expect(mergeBoardItem(here, there)).toEqual({ ...shared, ...merged, ...times });
  expect(mergeBoardItem(there, here)).toEqual(mergeBoardItem(here, there));
});

// A list written at 50 and changed by a device whose clock says 20 gets the stamp 51, so the
// removal wins. At equal times the members are compared as JSON, where `"present":true` is greater
// than `"present":false`, so the tab stays. Plain names count as stamped at 0.
test.each<[string, StoredTabList, StoredTabList, string[]]>([
  [
    'tabs added on two devices are both kept',
    list({ A: tab(5, 1) }),
    list({ B: tab(4, 0) }),
    ['B', 'A'],
  ],
  [
    'tabs with the same position are sorted by name',
    list({ B: tab(5, 0) }),
    list({ A: tab(6, 0) }),
    ['A', 'B'],
  ],
  ['a removal beats an older edit', list({ A: tab(5, 0, false) }), list({ A: tab(4, 2) }), []],
  [
    'a tab that is added again comes back',
    list({ A: tab(5, 0, false) }),
    list({ A: tab(6, 0) }),
    ['A'],
  ],
  [
    'of two changes at the same time, the greater text wins',
    list({ A: tab(5, 0, false) }),
    list({ A: tab(5, 0) }),
    ['A'],
  ],
  [
    'an undone removal loses to a later one elsewhere',
    stampPartitionList(stampPartitionList(['A'], [], 20), ['A'], 40, { history: true }),
    stampPartitionList(['A'], [], 30),
    [],
  ],
  [
    'a device whose clock is behind can remove a tab',
    stampPartitionList(stampPartitionList([], ['A'], 50), [], 20),
    stampPartitionList([], ['A'], 50),
    [],
  ],
  ['a damaged list counts as empty', JSON.parse('{"tabs":null}'), list({ A: tab(5, 0) }), ['A']],
  ['plain names are older than any stamp', ['A', 'B'], list({ A: tab(5, 0, false) }), ['B']],
  [
    'a tab may have any name',
    ['__proto__'],
    stampPartitionList([], ['valueOf'], 5),
    ['__proto__', 'valueOf'],
  ],
])('%s', (_rule, here, there, names) => {
  expect(mergePartitionLists(here, there)).toMatchObject({ tabs: names });
  expect(mergePartitionLists(there, here)).toEqual(mergePartitionLists(here, there));
});

test('after random edits, all devices agree in whatever order they merge', () => {
  // Seeds must not start at 0: the state would stay 0, `pick` would return the first option each
  // time, and `now` would stand still.
  for (let seed = 1; seed <= 100; seed++) {
    const pick = seededPick(seed);
    const start = { card: shared, tabs: stampPartitionList(null, ['A', 'B'], 10) };
    const devices: Device[] = [{ ...start }, { ...start }, { ...start }];
    // A step of 0 lets several edits share one time, which tests the rules for ties.
    for (let now = 11; now < 25; now += pick([0, 1])) {
      const device = pick(devices);
      const { card, tabs } = device;
      const change = (changes: Partial<Card>) => ({
        card: edit(card, changes, now, pick([true, false])),
      });
      const name = pick(['A', 'B', 'C']);
      const others = tabs.tabs.filter((tab) => tab !== name);
      // Functions, so that only the chosen action runs. It returns the parts that change, and the
      // device keeps the others.
      const action = pick([
        () => merge(device, pick(devices)),
        () => change({ content: pick(['x', 'y']) }),
        () => change({ pinned: pick([undefined, null, 9, 10]) }),
        () => change({ thoughts: pick([[], thought('x').thoughts, thought('y').thoughts]) }),
        () => ({ tabs: stampPartitionList(tabs, pick([others, [name, ...others]]), now) }),
      ]);
      Object.assign(device, action());
    }
    const [a, b, c] = devices as [Device, Device, Device];
    // Both the order of the two sides and the grouping of the merges vary, and neither may change
    // the result.
    const agreed = merge(merge(a, b), c);
    expect(merge(c, merge(b, a)), `seed ${seed}`).toEqual(agreed);
    expect(merge(merge(c, a), b), `seed ${seed}`).toEqual(agreed);
  }
});

test('only changed cards are stamped, even if the clock is behind', () => {
  const other = edit(shared, { id: 'b' }, 10);
  const arrived = mergeBoardItem(other, edit(other, { content: 'Coffee' }, 60));
  // The first card is an equal copy, the second has a revision from elsewhere (60 instead of 12),
  // and only the third gets a stamp.
  const stamped = stampBoardItems([shared, other], [{ ...shared }, arrived, { id: 3 }], 5);
  expect(stamped).toEqual([shared, arrived, expect.objectContaining({ id: 3 })]);

  const [changed] = stampBoardItems([shared], [{ ...shared, content: 'Coffee' }], 5);
  expect(changed).toMatchObject({ _boardSync: { revision: 12, fields: { content: { at: 12 } } } });
});

test('a change without a stamp gets its time, and other fields keep theirs', () => {
  const fields = { ...shared._boardSync?.fields, content: { at: 50, seq: 50 } };
  const rewritten = { ...shared, content: 'Coffee', updatedAt: 50 };
  // A writer may also drop the stamps altogether. They are then taken from the known card.
  const { _boardSync, ...bare } = rewritten;
  const elsewhere = edit(shared, { content: 'Coffee' }, 50);
  for (const arrived of [rewritten, bare]) {
    expect(stampRewrites([shared], [arrived])).toMatchObject([{ _boardSync: { fields } }]);
  }
  expect(stampRewrites([shared], [elsewhere])).toEqual([elsewhere]);
  expect(stampRewrites([], [rewritten])).toEqual([rewritten]);
});

test('a deletion hides a card until it is restored', () => {
  // The merge keeps the later `restoredAt`, here 40. A deletion from 30 is therefore outdated, but
  // one from 40 still counts, since equal times favour the deletion.
  const restored = mergeBoardItem(shared, stampBoardItem(shared, shared, 40, { restore: true }));
  const deletedAt = (ms: number) => new Date(ms).toISOString();
  expect(isBoardItemDeleted(shared, undefined)).toBe(false);
  expect(isBoardItemDeleted(shared, deletedAt(30))).toBe(true);
  expect(isBoardItemDeleted(restored, deletedAt(30))).toBe(false);
  expect(isBoardItemDeleted(restored, deletedAt(40))).toBe(true);
});

test('unusual names, ids and times and empty entries cause no failure', () => {
  // Parsed from text because `__proto__` in an object literal would set the prototype instead of
  // adding a field.
  const odd: Card = JSON.parse(
    '{"id":"__proto__","constructor":1,"__proto__":2,"updatedAt":"no date","createdAt":null}',
  );
  odd.thoughts = [{ id: '__proto__', content: 'Green' }];
  const damaged = { ...odd, thoughts: [...odd.thoughts, JSON.parse('null')] };
  const [stamped] = stampBoardItems([], [damaged], 10);
  const merged = mergeBoardItems([JSON.parse('null'), odd], [stamped as Card]);
  expect(JSON.parse(JSON.stringify(merged))).toMatchObject([JSON.parse(JSON.stringify(odd))]);

  // Each call parses a new array, so comparing two reads can't stop at identity and has to try
  // writing them as JSON.
  const readDeep = (): Card => ({
    ...shared,
    pinned: JSON.parse(`${'['.repeat(9e3)}${']'.repeat(9e3)}`),
  });
  expect(mergeBoardItem(readDeep(), edit(readDeep(), { content: 'Coffee' }, 20)).content).toBe(
    'Coffee',
  );
});

type Device = { card: Card; tabs: BoardTabList };

function merge(left: Device, right: Device): Device {
  return {
    card: mergeBoardItem(left.card, right.card),
    tabs: mergePartitionLists(left.tabs, right.tabs),
  };
}

/**
 * Equal `at` and `seq` describe an ordinary change. Only an undo or redo makes them differ.
 */
function tab(at: number, order: number, present = true): TabMember {
  return { at, seq: at, present, order };
}

/**
 * `tabs` can stay empty, since the merge builds the names from the members. It has to remain a
 * function declaration, because the table above calls it while the module loads.
 */
function list(_members: TabMembers): BoardTabList {
  return { tabs: [], updatedAt: 0, _members };
}

/** A random choice that is the same for the same seed. */
function seededPick(seed: number) {
  let state = seed;
  return <Option>(options: readonly Option[]): Option => {
    // The product stays below 2^53, so it is exact. Seed 1 gives 48271 first, which picks index 1
    // of two options. An empty list would give undefined.
    state = (state * 48_271) % 2_147_483_647;
    return options[state % options.length] as Option;
  };
}
