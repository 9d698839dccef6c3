import { beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { renderHook } from 'vitest-browser-react';
import { fillStorage } from '../../../tests/page/fillStorage';
import { openSecondWindow } from '../../../tests/page/secondWindow';
import { useAsyncStickyState } from '../../src/hooks/useAsyncStickyState';
import { keepChanges } from '../../src/storage/keepChanges';
import type { Clock, ShellWindow } from '../runtime/desktopRuntime';
import { createRendererStorage } from './renderer-storage';

const TASKS = 'nefo-tasks';
const ARCHIVED = 'nefo-archived-tasks';
const DELETED = 'nefo-deleted-ids';
/**
 * Has to equal the key inside `runJob`, which can't import a shared constant because only its text
 * reaches the page.
 */
const JOURNAL = 'nefo-desktop-storage-transaction-v1';

beforeAll(keepChanges);
// As if another window had cleared the storage, so that the changes of earlier tests are forgotten.
beforeEach(() => void window.dispatchEvent(new StorageEvent('storage')));

/** The main window's page is this very page. */
function openMainWindow(page: Partial<ShellWindow['page']> = {}) {
  // Holds one listener per event name: a second one for the same name replaces the first, and
  // removing either deletes the entry. An empty map at the end of a test shows that a wait has
  // cleaned up after itself.
  const listeners = new Map<string, () => void>();
  const listen = (event: string, listener: () => void) => {
    listeners.set(event, listener);
    return () => void listeners.delete(event);
  };
  const window = {
    isDestroyed: () => false,
    on: listen,
    page: {
      getAddress: () => location.href,
      isLoading: () => false,
      // `new Function` sees globals but none of this module's imports, so a script that refers to
      // something outside of its own text fails here. The clone hands back a copy, never the
      // page's own object.
      run: async (script: string) => structuredClone(new Function(`return ${script}`)()),
      onLoad: (listener: () => void) => listen('load', listener),
      onLoadFailure: (listener: () => void) => listen('loadFailure', listener),
      ...page,
    },
  } as unknown as ShellWindow;
  // Ignores the delay, so time runs out when a test tells `timeout`, and not before.
  const after = (_: number, run: () => void) => listen('timeout', run);
  const clock = { now: Date.now, after } as Clock;
  const storage = createRendererStorage({
    clock,
    getMainWindow: () => window,
    createMainWindow: vi.fn(),
    showMainWindow: vi.fn(),
  });
  return { storage, listeners, tell: (event: string) => listeners.get(event)?.() };
}

function hearChanges() {
  // Each entry ends with what is stored under the three keys at the moment of the event, in the
  // order tasks, archived, deleted. This shows whether a listener could meet a half-written batch.
  const changes: [key: string, oldValue: string | null, ...stored: (string | null)[]][] = [];
  const hear = ({ key, oldValue }: StorageEvent) => {
    const stored = [TASKS, ARCHIVED, DELETED].map((key) => localStorage.getItem(key));
    changes.push([key ?? '', oldValue, ...stored]);
  };
  window.addEventListener('local-storage', hear);
  onTestFinished(() => window.removeEventListener('local-storage', hear));
  return changes;
}

/** Stores texts without telling anybody, as if they had been on disk before. */
const storeAll = (texts: Record<string, string>) => Object.assign(localStorage, texts);

test('a task that the shell adds is on the screen at once, and survives another window', async () => {
  const { storage } = openMainWindow();
  const { result } = await renderHook(() => useAsyncStickyState<readonly object[]>([], TASKS));
  // Quotes, backticks, a line break, a closing tag and a line separator would each end or break
  // some kind of literal if the job were not encoded twice as JSON.
  const text = `"); alert(1) // \`\${alert(2)}\`\n</script>\u2028`;
  const tasks = [{ id: 1, text }];
  await expect(storage.writeRendererStorageItem(TASKS, tasks, { expectedValue: [] })).resolves.toBe(
    true,
  );
  await expect.poll(() => result.current[0]).toEqual(tasks);

  // The other window had not heard of the new task yet.
  openSecondWindow().localStorage.setItem(TASKS, '[]');
  // The order matters: the hook first has to show the other window's empty list, and then the task
  // again. Polling for the task alone could succeed before the other window's write had arrived.
  await expect.poll(() => result.current[0]).toEqual([]);
  await expect.poll(() => result.current[0]).toEqual(tasks);
  await expect(storage.readRendererJsonStorage(TASKS)).resolves.toEqual(tasks);
});

test('a write that expects an older value is refused, and one of the same value sends no event', async () => {
  storeAll({ [TASKS]: '[ {"id": 1} ]' });
  const changes = hearChanges();
  const { storage } = openMainWindow();
  const write = (value: unknown, expectedValue: unknown) =>
    storage.writeRendererStorageItem(TASKS, value, { expectedValue });
  await expect(write([], [])).rejects.toThrow('storage_conflict');
  // An expected value of undefined still counts as given. It is sent as null, which differs from
  // the stored list; left undefined, JSON would drop it and the write would go through uncompared.
  await expect(write([], undefined)).rejects.toThrow('storage_conflict');
  // The expected value matches despite the spaces in the stored text, so this write passes the
  // comparison and fails for lack of room, with 8,388,608 characters.
  await expect(write(['x'.repeat(2 ** 23)], [{ id: 1 }])).rejects.toThrow('storage_full');
  expect(changes).toEqual([]);

  await write([{ id: 1 }], [{ id: 1 }]);
  // The first write changes the text, though not the value, by dropping the spaces, and is
  // announced. The second finds the identical text and stays silent.
  await write([{ id: 1 }], [{ id: 1 }]);
  expect(changes).toEqual([[TASKS, '[ {"id": 1} ]', '[{"id":1}]', null, null]]);
});

test('only the difference of a long list is sent, unless the page has changed it meanwhile', async () => {
  const long = { id: 1, text: '😀'.repeat(50_000) };
  const sent: number[] = [];
  const run = async (script: string) => {
    const answer = structuredClone(new Function(`return ${script}`)());
    // Counts both directions: the script, including its code, and the answer.
    sent.push(script.length + JSON.stringify(answer).length);
    return answer;
  };
  storeAll({ [TASKS]: JSON.stringify([long]) });
  const changes = hearChanges();
  const { storage } = openMainWindow({ run });
  const read = async () => (await storage.readRendererStorageItem(TASKS)) as object[];
  const add = (tasks: object[], id: number) =>
    storage.writeRendererStorageItem(TASKS, [{ id }, ...tasks], { expectedValue: tasks });

  const first = await read();
  // The first read has to transfer the whole list, over 100,000 characters, so counting starts
  // after it.
  sent.length = 0;
  // `first` must be the very object that the read returned. The short way compares by identity,
  // and an equal copy would send the full list.
  await add(first, 2);
  const second = await read();
  // Compared in full, texts of this length would fill the terminal if they differed.
  const stored = JSON.stringify(first);
  expect(JSON.stringify(second) === stored.replace('[', '[{"id":2},')).toBe(true);
  expect(changes.map(([key, before]) => [key, before === stored])).toEqual([[TASKS, true]]);
  expect(Math.max(...sent)).toBeLessThan(20_000);

  storeAll({ [TASKS]: '[{"id":3}]' });
  // The page finds that its remembered text is no longer stored and declines the difference. The
  // full write that follows compares again and reports the conflict.
  await expect(add(second, 4)).rejects.toThrow('storage_conflict');
  await add(await read(), 4);
  expect(localStorage.getItem(TASKS)).toBe('[{"id":4},{"id":3}]');
});

const MOVE = [
  { key: TASKS, expectedValue: [1], value: [] },
  { key: ARCHIVED, expectedValue: [], value: [1] },
  { key: DELETED, expectedValue: {}, value: { a: 1 } },
];

test('several keys change together', async () => {
  storeAll({ [TASKS]: '[1]' });
  const changes = hearChanges();
  const { storage } = openMainWindow();
  await storage.writeRendererStorageBatch(MOVE);
  const stored = ['[]', '[1]', '{"a":1}'];
  // All three events already see all three new texts, because a batch announces nothing until its
  // journal is gone.
  expect(changes).toEqual([
    [TASKS, '[1]', ...stored],
    [ARCHIVED, null, ...stored],
    [DELETED, null, ...stored],
  ]);
  expect(localStorage.getItem(JOURNAL)).toBeNull();
});

// An empty batch, a repeated key, a foreign key and a missing expected value are refused as
// `invalid_storage_batch`, which has no code of its own and becomes `storage_write_failed`. In the
// first case the last key conflicts, before the journal is written.
test.each([
  ['storage_conflict', [...MOVE.slice(0, 2), { key: DELETED, expectedValue: [], value: {} }]],
  ['storage_write_failed', []],
  ['storage_write_failed', [MOVE[0], MOVE[0]]],
  ['storage_write_failed', [{ key: 'nefo-theme', expectedValue: {}, value: 1 }]],
  ['storage_write_failed', [{ key: TASKS, value: [] }]],
  // There is room for the journal, but not for the second key.
  ['storage_full', [MOVE[0], { ...MOVE[1], value: 'x'.repeat(2 ** 22) }]],
  ['storage_full', [MOVE[0], { ...MOVE[1], value: 'x'.repeat(2 ** 23) }]],
])('a batch that ends with %s changes no key', async (code, writes) => {
  const texts = { [TASKS]: '[1]', [DELETED]: '{}' };
  storeAll(texts);
  const { storage } = openMainWindow();
  await expect(storage.writeRendererStorageBatch(writes as typeof MOVE)).rejects.toThrow(code);
  // Comparing the whole storage also proves that no journal and no archived list stay behind.
  expect({ ...localStorage }).toEqual(texts);
});

test('if there is no room for a batch, the stored titles of links make room', async () => {
  storeAll({ 'nefo-link-metadata': 'x'.repeat(20_000) });
  fillStorage();
  const { storage } = openMainWindow();
  // The 5000 characters are needed twice for a moment, in the journal and under the key, so about
  // 10,000 have to come free out of the 20,000.
  const archived = [{ id: 1, text: 'x'.repeat(5000) }];
  const writes = [{ key: ARCHIVED, expectedValue: [], value: archived }];
  await storage.writeRendererStorageBatch(writes);
  expect(localStorage.getItem(ARCHIVED)).toBe(JSON.stringify(archived));
});

test('an interrupted batch is undone before anything else is read or written', async () => {
  const { storage } = openMainWindow();
  const { result } = await renderHook(() => useAsyncStickyState<readonly object[]>([], TASKS));
  const journal = JSON.stringify([
    { key: TASKS, oldValue: '[{"id":1}]', newValue: '[]' },
    { key: ARCHIVED, oldValue: null, newValue: '[{"id":1}]' },
  ]);
  // This is the state between the two writes: the tasks have their new text, the archive still has
  // its old one, which is none. Undoing accepts either text for each key.
  storeAll({ [TASKS]: '[]', [JOURNAL]: journal, damaged: '{', empty: '' });
  // The blank key and the number are left out of the answer. The empty text is no JSON and comes
  // back as it is, unlike a missing key, which gives null.
  const keys = [TASKS, ' ', ARCHIVED, 5, 'damaged', 'empty'];
  await expect(storage.readRendererStorageItems(keys, { strict: true })).resolves.toEqual({
    [TASKS]: [{ id: 1 }],
    [ARCHIVED]: null,
    damaged: '{',
    empty: '',
  });
  await expect.poll(() => result.current[0]).toMatchObject([{ id: 1 }]);
  expect({ ...localStorage }).toEqual({ [TASKS]: '[{"id":1}]', damaged: '{', empty: '' });
});

test.each([
  ['storage_recovery_conflict', [{ key: TASKS, oldValue: '[1]', newValue: '[2]' }]],
  ['storage_recovery_invalid', [{ key: 'nefo-theme', oldValue: null, newValue: '1' }]],
  ['storage_recovery_invalid', [null]],
])('after %s, nothing is read or written', async (code, journal) => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const texts = { [TASKS]: '[3]', [JOURNAL]: JSON.stringify(journal) };
  storeAll(texts);
  const { storage } = openMainWindow();
  await expect(storage.readRendererStorageItem(TASKS, 0)).resolves.toBe(0);
  await expect(storage.readRendererStorageItem(TASKS, 0, { strict: true })).rejects.toThrow(code);
  await expect(storage.writeRendererStorageItem(TASKS, [])).resolves.toBe(false);
  // The batch reports the recovery's own code, while the plain write above, which expects nothing,
  // just answers false.
  await expect(storage.writeRendererStorageBatch(MOVE)).rejects.toThrow(code);
  expect({ ...localStorage }).toEqual(texts);
});

test('a script is sent again if the page was loaded anew meanwhile', async () => {
  // Three calls use these up: the first script is lost, the probe for readiness gets true, and the
  // script sent again gets the stored text.
  const answers = [undefined, true, { value: ['[2]'] }];
  const run = vi.fn(async () => answers.shift() ?? Promise.reject(new Error('The page went away')));
  const { storage, listeners } = openMainWindow({ run });
  await expect(storage.readRendererJsonStorage(TASKS)).resolves.toEqual([2]);
  expect(listeners.size).toBe(0);
});

test('a page that hung does not write later what the shell has given up', async () => {
  const run = vi.fn((_script: string) => new Promise(() => {}));
  const { storage, tell } = openMainWindow({ run });
  const written = storage.writeRendererStorageItem(TASKS, [1]);
  await expect.poll(() => run.mock.calls).toHaveLength(1);
  tell('timeout');
  await expect(written).resolves.toBe(false);
  const now = Date.now();
  // The script may start until 14,000 ms after it was sent, the timeout of 15,000 less 1000 for
  // running. At 14,900 it answers null and writes nothing.
  vi.spyOn(Date, 'now').mockReturnValue(now + 14_900);
  for (const [script] of run.mock.calls) new Function(`return ${script}`)();
  expect({ ...localStorage }).toEqual({});
});

test.each<[string, Partial<ShellWindow['page']>, string, boolean]>([
  ['has loaded', { isLoading: () => true }, 'load', true],
  ['could not be loaded', { isLoading: () => true }, 'loadFailure', false],
  ['has closed', { isLoading: () => true }, 'closed', false],
  ['hangs', { run: () => new Promise(() => {}) }, 'timeout', false],
  ['shows an error', { getAddress: () => 'chrome-error://chromewebdata/' }, 'load', false],
])('the main window is waited for until it %s', async (_outcome, page, event, isReady) => {
  const { storage, listeners, tell } = openMainWindow(page);
  const window = storage.ensureMainWindow();
  // `tell` does nothing for an event without a listener, so the wait must have begun first.
  await expect.poll(() => listeners.has(event)).toBe(true);
  tell(event);
  expect(Boolean(await window)).toBe(isReady);
  expect(listeners.size).toBe(0);
});
