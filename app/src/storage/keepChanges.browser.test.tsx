/*
 * Lets this window change lists while another one, played by a second window or by messages on a
 * channel, overwrites them with what it still knew. The tests then wait until the storage again
 * holds what both have changed. Changes are remembered from test to test, so a storage event
 * without a key makes the window forget them in between. Calling keepChanges once more plays the
 * next page that opens, and a mocked lock query makes former pages count as closed or crashed.
 */
import { beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { renderHook } from 'vitest-browser-react';
import { fillStorage } from '../../../tests/page/fillStorage';
import { openSecondWindow } from '../../../tests/page/secondWindow';
import { useAsyncStickyState } from '../hooks/useAsyncStickyState';
import { useStickyState } from '../hooks/useStickyState';
import { stampPartitionList } from '../utils/boardSync';
import { setStoredItems } from './board/storedItems';
import { trashBoardItems } from './board/trashBoardItems';
import { keepChanges } from './keepChanges';
import { replaceTexts } from './replaceTexts';
import type { PartChange } from './storedChanges';
import { announceText } from './storedText';
import { addTombstones } from './tombstones';
import { moveToTrash, TRASH_KEY } from './trash';
import { writeStorageList } from './writeStorageList';

beforeAll(keepChanges);
// As if another window had cleared the storage: this one forgets the changes of the test before.
beforeEach(() => void window.dispatchEvent(new StorageEvent('storage')));

type Entry = { id: number };

const TASKS = 'nefo-tasks';
const BOARD = 'nefo-pasteboard';
const BINGO = 'nefo-energy-bingo-v1';

const storeAll = (storage: Storage, records: Record<string, unknown>) => {
  // Object.keys gives a finished array, so removing keys during the loop skips none.
  for (const key of Object.keys(storage)) if (!(key in records)) storage.removeItem(key);
  for (const [key, value] of Object.entries(records)) storage.setItem(key, JSON.stringify(value));
};
/**
 * Names both a key in page storage and a database. The key is left out below, so that comparisons
 * see the lists and not this bookkeeping.
 */
const WRITTEN = 'tavrin-written';
const listKeys = () => Object.keys(localStorage).filter((key) => key !== WRITTEN);
const readAll = () =>
  Object.fromEntries(listKeys().map((key) => [key, JSON.parse(localStorage[key])]));

async function changeList() {
  const { result, act } = await renderHook(() => useAsyncStickyState<readonly Entry[]>([], TASKS));
  await act(() => void result.current[1]((tasks) => [{ id: 3 }, ...tasks]));
}

async function changeMap() {
  const { result, act } = await renderHook(() => useStickyState<object>({}, BINGO));
  await act(() => result.current[1]((cards) => ({ ...cards, a: { cells: [2] } })));
}

/** Writes like the desktop application, from outside the page and without telling the former text. */
async function changeFromOutside() {
  // Puts the list on a screen before it is overwritten, since the event below carries no oldValue.
  await renderHook(() => useAsyncStickyState<readonly Entry[]>([], TASKS));
  const newValue = '[{"id":1,"done":true},{"id":2}]';
  localStorage.setItem(TASKS, newValue);
  const event = { key: TASKS, newValue, storageArea: localStorage };
  // A window gets no storage event for what is written in it, so the news has to be sent by hand.
  window.dispatchEvent(new StorageEvent('local-storage', event));
}

function deleteTask() {
  moveToTrash([{ id: 1 }], TASKS);
  addTombstones(TASKS, [1]);
  writeStorageList(TASKS, []);
  announceText(TRASH_KEY);
}

// Some rows hold damaged entries, such as a bare string in a list. These have to survive both the
// change and its return.
test.each<[string, Record<string, unknown>, () => unknown]>([
  ['a list on a screen', { [TASKS]: [{ id: 1 }, 'damaged', { id: 2, text: {} }] }, changeList],
  ['a list that the desktop application writes', { [TASKS]: [{ id: 1 }] }, changeFromOutside],
  ['a map on a screen', { [BINGO]: { a: { cells: [1] }, b: 'damaged' } }, changeMap],
  ['a list, its trash and its tombstones', { [TASKS]: [{ id: 1 }] }, deleteTask],
  [
    'a card with its tab',
    {
      [BOARD]: [{ id: 1, type: 'text', partition: 'Tea' }],
      'nefo-pasteboard-tabs': stampPartitionList([], ['Tea', 'Cups']),
    },
    () => trashBoardItems({ partition: 'Tea', setItems: setStoredItems }),
  ],
])('%s can be changed while another window writes', async (_what, before, change) => {
  storeAll(localStorage, before);
  await change();
  const changed = readAll();
  // Without this, a change that did nothing would pass the last check, too.
  expect(changed).not.toEqual(before);

  // The other window had not heard of the change yet, and writes what it still knew.
  storeAll(openSecondWindow().localStorage, before);
  // Events arrive later, so right after the overwriting the change is really gone, together with
  // keys that it had added, such as the trash. What the poll finds afterwards was put back.
  expect(readAll()).toEqual(before);
  await expect.poll(readAll).toEqual(changed);
});

const TEA = { id: 1, text: 'Tea', subtasks: [{ id: 2, text: 'Boil water' }] };
const [WATER] = TEA.subtasks;

// Each row has a move by this window, the storage expected after it and the change that the other
// window tells of. The change names its parts by id, from the record inwards: in the second row,
// the text of step 2 within the subtasks of task 1. The texts are JSON, hence the quotes within
// quotes.
test.each<[string, string, () => void, object, PartChange[], string?]>([
  [
    'a text',
    'archives the task',
    () => {
      writeStorageList('nefo-archived-tasks', [TEA]);
      writeStorageList(TASKS, []);
    },
    { 'nefo-archived-tasks': [{ ...TEA, text: 'Tea for two' }] },
    [{ id: 'text', text: '"Tea for two"' }],
  ],
  [
    'a step',
    'makes a task of it',
    () => writeStorageList(TASKS, [{ ...TEA, subtasks: [] }, WATER]),
    {
      [TASKS]: [
        { id: 1, subtasks: [] },
        { id: 2, text: 'Boil more water' },
      ],
    },
    [
      {
        id: 'subtasks',
        inside: [{ id: '2', inside: [{ id: 'text', text: '"Boil more water"' }] }],
      },
    ],
  ],
  [
    'what is written in a card',
    'deletes the card',
    () => trashBoardItems({ setItems: setStoredItems, ids: [1] }),
    { [BOARD]: [], [TRASH_KEY]: [{ content: { id: 1, content: 'Green tea' } }] },
    [{ id: 'content', was: '"Tea"', text: '"Green tea"' }],
    BOARD,
  ],
])(
  '%s is kept that another window changes just when this one %s',
  async (_what, _how, move, expected, inside, key = TASKS) => {
    // Both orders must end alike. News that is heard first is part of what this window moves. News
    // that comes after the move has to follow the record to its new place.
    for (const isHeardFirst of [true, false]) {
      // Makes the second round start without the changes remembered from the first.
      window.dispatchEvent(new StorageEvent('storage'));
      storeAll(localStorage, {
        [TASKS]: [TEA],
        [BOARD]: [{ id: 1, type: 'text', content: 'Tea' }],
      });
      const at = `${Date.now()}.000 other`;
      // A channel doesn't hear its own messages, but others of the same name do, also within one
      // page. So the first one speaks for the other window, and the second tells when the message
      // has arrived.
      const [otherWindow, thisOne] = [0, 1].map(() => new BroadcastChannel('tavrin-changes'));
      const isHeard = new Promise((resolve) => thisOne?.addEventListener('message', resolve));
      if (!isHeardFirst) move();
      otherWindow?.postMessage({ key, at, changes: [{ id: '1', inside }] });
      await isHeard;
      if (isHeardFirst) move();
      await expect.poll(readAll).toMatchObject(expected);
    }
  },
);

test('a change is remembered for longer where windows hear of each other late', async () => {
  vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  const [otherWindow, thisOne] = [0, 1].map(() => new BroadcastChannel('tavrin-changes'));
  const isHeard = new Promise((resolve) => thisOne?.addEventListener('message', resolve));
  // Dated one second before it is heard, so this window learns that news travels slowly here.
  otherWindow?.postMessage({ key: TASKS, at: `${Date.now() - 1000} other`, changes: [] });
  await isHeard;

  writeStorageList(TASKS, [{ id: 1 }]);
  // The change is nine seconds old when the other window overwrites it, and must still be known.
  vi.advanceTimersByTime(9000);
  const isStored = new Promise((resolve) => window.addEventListener('storage', resolve));
  openSecondWindow().localStorage.setItem(TASKS, '[]');
  await isStored;
  // Timers are faked, so whatever waits to put the change back runs only when the clock is moved
  // on.
  vi.advanceTimersByTime(400);
  expect(localStorage.getItem(TASKS)).toBe('[{"id":1}]');
});

test('an import is not taken back', async () => {
  writeStorageList(TASKS, [{ id: 1 }]);
  await replaceTexts(new Map([[TASKS, '[]']]));
  // The list is empty from the start, so a poll would pass at once. Only after some time does it
  // show that task 1 stays away.
  await new Promise((resolve) => setTimeout(resolve, 500));
  expect(localStorage.getItem(TASKS)).toBe('[]');
});

test('a change that cannot be put back on a full storage is reported once', async () => {
  const report = vi.fn();
  window.addEventListener('nefo-sync-toast', report);
  onTestFinished(() => window.removeEventListener('nefo-sync-toast', report));
  writeStorageList(TASKS, [{ id: 1 }]);
  openSecondWindow().localStorage.setItem(TASKS, '[]');
  // The second window's write is heard only after this code has run, so the storage is already
  // full when the task should be put back.
  fillStorage();
  await expect.poll(() => report.mock.calls.length).toBe(1);
  // Leaves time for further attempts, which must not report again.
  await new Promise((resolve) => setTimeout(resolve, 500));
  expect(report).toHaveBeenCalledOnce();
});

test('a moved task keeps the words that another window has written into it since', async () => {
  storeAll(localStorage, { [TASKS]: [TEA] });
  const edited = { ...TEA, text: 'Tea for two' };
  // The text is edited before the move, so this window knows "Tea for two" as a change of its own,
  // in the archive as well. It must not put that back over the later "Tea for three".
  writeStorageList(TASKS, [edited]);
  writeStorageList('nefo-archived-tasks', [edited]);
  writeStorageList(TASKS, []);
  const text = 'Tea for three';
  const inside = [{ id: 'text', text: JSON.stringify(text) }];
  const news = { key: 'nefo-archived-tasks', changes: [{ id: '1', inside }] };
  // Later than all that this window has heard of in the tests before.
  const at = `${Date.now() + 4000}.000 other`;
  new BroadcastChannel('tavrin-changes').postMessage({ ...news, at });
  storeAll(openSecondWindow().localStorage, { 'nefo-archived-tasks': [{ ...TEA, text }] });
  // By then, each window has put back what it misses.
  await new Promise((resolve) => setTimeout(resolve, 1000));
  expect(readAll()).toMatchObject({ 'nefo-archived-tasks': [{ text }] });
});

test('a change from before the clock was set back does not undo later ones', async () => {
  // Faking performance along with Date gives the test a clock that moves on with the timers,
  // beside the one that is set back.
  vi.useFakeTimers({ toFake: ['Date', 'performance', 'setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  const now = Date.now();
  vi.setSystemTime(now + 3_600_000);
  writeStorageList(TASKS, [{ id: 1, text: 'Tea' }]);
  // Frames are not faked, so two real ones pass while the clock is still an hour ahead.
  await new Promise(requestAnimationFrame);
  await new Promise(requestAnimationFrame);
  vi.setSystemTime(now);
  // The stamp of "Tea" still lies almost 59 minutes ahead, so judged by it alone the change would
  // seem newer than "Coffee". It has to be forgotten by the time that has really passed.
  vi.advanceTimersByTime(60_001);

  const later = [{ id: 1, text: 'Coffee' }];
  const isStored = new Promise((resolve) => window.addEventListener('storage', resolve));
  openSecondWindow().localStorage.setItem(TASKS, JSON.stringify(later));
  await isStored;
  vi.advanceTimersByTime(400);
  expect(readAll()).toEqual({ [TASKS]: later });
});

test('when two windows close at once, the next one puts back what one of them has overwritten', async () => {
  const store = (list: Entry[]) => writeStorageList(TASKS, list);
  store([{ id: 1 }]);
  const close = () => {
    store([{ id: 1 }, { id: 2 }]);
    // Mostly in the same millisecond.
    writeStorageList(BOARD, [{ id: 4, type: 'text' }]);
  };
  // Added after keepChanges has started, so these lists are written while the page is already
  // closing. They must be part of what it leaves behind.
  window.addEventListener('pagehide', close, { once: true });
  window.dispatchEvent(new Event('pagehide'));
  // Knows neither task 1 nor task 2. As this window is closing, the next one has to bring them
  // back.
  openSecondWindow().localStorage.setItem(TASKS, '[{"id":3}]');
  // Also the window of the tests before.
  vi.spyOn(navigator.locks, 'query').mockResolvedValue({ held: [] });
  onTestFinished(() => void vi.restoreAllMocks());
  // Plays the next window, which finds no lock held and so takes the former one for closed.
  keepChanges();
  // Task 3 stays, since the left changes are merged into the list and don't replace it.
  await expect.poll(() => localStorage.getItem(TASKS)).toBe('[{"id":1},{"id":2},{"id":3}]');
  window.dispatchEvent(new Event('pageshow'));
  expect(listKeys().sort()).toEqual([BOARD, TASKS]);

  // This window may close as well, before it has put back anything.
  const heard = new Promise((resolve) => window.addEventListener('storage', resolve));
  openSecondWindow().localStorage.setItem('tavrin-left-changes-2', '[]');
  await heard;
  // Hearing of left changes doesn't remove them yet. If this window closed now, another one could
  // still find them.
  expect(localStorage.getItem('tavrin-left-changes-2')).toBe('[]');
  store([{ id: 1 }]);
  await expect.poll(() => listKeys().sort()).toEqual([BOARD, TASKS]);
});

test('a page that its tab comes back to leaves nothing that could undo its later changes', () => {
  writeStorageList(TASKS, [{ id: 1, text: 'Tea' }]);
  window.dispatchEvent(new Event('pagehide'));
  // Closing leaves something beside the list, which a later window would use if this page stayed
  // away.
  expect(listKeys()).not.toEqual([TASKS]);
  window.dispatchEvent(new Event('pageshow'));
  expect(listKeys()).toEqual([TASKS]);
});

test('a window that opens after the clock was set back can change what was changed before', async () => {
  // Without fake timers, this changes just the date, and timeouts run as usual. The task gets a
  // stamp from the year 2100.
  vi.setSystemTime('2100-01-01');
  writeStorageList(TASKS, [{ id: 1, text: 'Tea' }]);
  vi.useRealTimers();
  const page = openSecondWindow().document;
  // A script in the second window loads the modules anew, so they share no memory with this window
  // and learn of the former change only from outside.
  const script = page.createElement('script');
  script.type = 'module';
  // Addresses are made complete here, because the script would resolve relative ones against the
  // second window's page.
  const find = (name: string) => JSON.stringify(new URL(name, import.meta.url));
  script.text = `
    import { keepChanges } from ${find('./keepChanges.ts')};
    import { writeStorageList } from ${find('./writeStorageList.ts')};
    keepChanges();
    setTimeout(() => writeStorageList('${TASKS}', [{ id: 1, text: 'Coffee' }]), 100);
  `;
  page.body.append(script);
  await expect.poll(readAll).toEqual({ [TASKS]: [{ id: 1, text: 'Coffee' }] });
  // By then, each window has put back what it misses.
  await new Promise((resolve) => setTimeout(resolve, 1000));
  // The poll may have caught a passing state. After a second, neither window may have brought
  // "Tea" back, though its stamp is far later than that of "Coffee".
  expect(readAll()).toEqual({ [TASKS]: [{ id: 1, text: 'Coffee' }] });
});

test('after a crash, the next page puts back what the browser had not yet written to the disk', async () => {
  const store = (list: object[]) => writeStorageList(TASKS, list);
  const findNames = async () => (await indexedDB.databases()).map(({ name }) => name);
  // The database has to exist before the first change, or there might be nothing to restore from.
  await expect.poll(findNames).toContain(WRITTEN);
  onTestFinished(() => void vi.restoreAllMocks());
  vi.spyOn(navigator.locks, 'query').mockResolvedValue({ held: [] });
  const crash = async (onDisk: object) => {
    // Gives the database time to take in the changes before page storage is set back to an older
    // state.
    await new Promise((resolve) => setTimeout(resolve, 1000));
    localStorage.clear();
    Object.assign(localStorage, onDisk);
    keepChanges();
  };

  store([{ id: 1 }, { id: 2 }, { id: 3 }, { id: 4 }]);
  // Copies each key, also the one that readAll leaves out, as the disk would hold them together.
  const beforeChanges = { ...localStorage };
  // From here to the crash, task 2 goes, 5 and 6 come to the front, 4 moves ahead of 1, and 1 and
  // 5 get texts. The restored list must be 6, 5, 4, 1, 3, and the comparison covers the order.
  store([{ id: 5 }, { id: 4 }, { id: 1 }, { id: 3 }]);
  store([{ id: 6 }, { id: 5 }, { id: 4 }, { id: 1, text: 'Tea' }, { id: 3 }]);
  store([{ id: 6 }, { id: 5, text: 'Cups' }, { id: 4 }, { id: 1, text: 'Tea' }, { id: 3 }]);
  const latest = readAll();
  await crash(beforeChanges);
  await expect.poll(readAll, { timeout: 4000 }).toEqual(latest);

  // The browser may have written nothing at all since the application was first opened.
  await crash({ [TASKS]: '[{"id":0}]' });
  await expect
    .poll(() => readAll()[TASKS], { timeout: 4000 })
    .toContainEqual({ id: 5, text: 'Cups' });
  expect(listKeys()).toEqual([TASKS]);

  // What was changed before an import does not come back with what was changed after it.
  await replaceTexts(new Map([[TASKS, '[]']]));
  // Taken after the import, so the disk knows the emptied list but not task 7.
  const afterImport = { ...localStorage };
  store([{ id: 7 }]);
  await crash(afterImport);
  // Compares the whole text, so a single task from before the import would make it fail.
  await expect.poll(() => localStorage.getItem(TASKS), { timeout: 4000 }).toBe('[{"id":7}]');
});
