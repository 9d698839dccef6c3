/*
 * Plays closing, crashing and returning tabs within one page, by sending the events that a browser
 * would send. Emptying sessionStorage stands for a new tab, while localStorage carries the copies
 * over to it. A further keepDrafts starts a new copier with its own name, as the next page would.
 * The listeners of earlier calls stay on the window, and the second test relies on those that the
 * first one added.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { openSecondWindow } from '../../../tests/page/secondWindow';
import { type DraftKey, findDraft, keepDrafts, readDraft, storeDraft } from './drafts';
import { forgetFormerUser } from './formerUser';
import { listenToDrafts } from './leftDrafts';
import { forgetTab } from './reloadMarks';

const KEY = 'nefo-brain-dump-input-draft';

/** Does what happens when a tab is closed and another one is opened. */
function closeWindow(text: string) {
  storeDraft(KEY, text);
  window.dispatchEvent(new Event('pagehide'));
  // The browser hides a page only after pagehide. The timer that storeDraft started is still
  // pending then, so without isGone this event would store the draft a second time, under the name
  // of an open page.
  const isHidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  document.dispatchEvent(new Event('visibilitychange'));
  isHidden.mockRestore();
  sessionStorage.clear();
}

test('drafts of closed windows come back once, and a page that loads again keeps its own', async () => {
  keepDrafts(Promise.resolve());
  closeWindow('Call Mina');
  closeWindow('Ask Ada');
  const first = await findDraft(KEY);
  // The draft belongs to this tab now, so reading it again must not fetch that of the other closed
  // window.
  expect(readDraft(KEY)).toBe(first);

  window.dispatchEvent(new Event('pagehide'));
  window.dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true }));
  sessionStorage.clear();
  // Sorted, since either window's draft may be taken over first. The same text twice would mean
  // that the copy made at pagehide had outlived the pageshow.
  expect([first, readDraft(KEY)].sort()).toEqual(['Ask Ada', 'Call Mina']);
  storeDraft(KEY, null);
  window.dispatchEvent(new Event('pageshow'));
  expect(readDraft(KEY)).toBeNull();
  expect(localStorage.length).toBe(0);
});

test('while a page closes, there is always a copy of its drafts', () => {
  storeDraft(KEY, 'Call Mina');
  // Makes the copy under the open page's name at once, so that the closing below has one to
  // replace.
  window.dispatchEvent(new Event('pageshow'));
  const { removeItem } = Storage.prototype;
  const isThere: boolean[] = [];
  // Removes for real and then looks through the whole storage, so a removal that comes before the
  // new copy is written shows up as false.
  const spy = vi.spyOn(Storage.prototype, 'removeItem').mockImplementation(function (this, key) {
    removeItem.call(this, key);
    isThere.push(JSON.stringify(localStorage).includes('Call Mina'));
  });
  window.dispatchEvent(new Event('pagehide'));
  spy.mockRestore();
  window.dispatchEvent(new Event('pageshow'));
  // A set that holds just true also proves that something was removed: without any removal it
  // would be empty.
  expect(new Set(isThere)).toEqual(new Set([true]));
});

const [comeToFront, wait] = [
  () => window.dispatchEvent(new Event('focus')),
  () => vi.advanceTimersByTime(4000),
];
test.each([
  ['comes to the front looks', { hasCaret: true, pass: comeToFront, looks: true }],
  ['is at the front looks', { hasCaret: false, pass: wait, looks: true }],
  ['is written in only looks later', { hasCaret: true, pass: wait, looks: false }],
])('a window that %s for the drafts of one that was closed meanwhile', async (_what, row) => {
  keepDrafts(Promise.resolve());
  const isHeard = new Promise((resolve) => window.addEventListener('storage', resolve));
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  // The window counts as being at the front in each row. What differs is whether the caret stands
  // in a field.
  vi.spyOn(document, 'hasFocus').mockReturnValue(true);
  const field = document.body.appendChild(document.createElement('textarea'));
  if (row.hasCaret) field.focus();
  const onFound = vi.fn();
  const forget = listenToDrafts(onFound);
  onTestFinished(() => {
    forget();
    field.remove();
    vi.useRealTimers();
  });
  // A storage event reaches other windows but not the one that writes, so a second window has to
  // leave the copy.
  openSecondWindow().localStorage.setItem('nefo-closed-page-1', '{}');
  await isHeard;
  // Calls made on hearing of the copy don't count, only those that the row's own step brings
  // about.
  onFound.mockClear();
  row.pass();
  expect(onFound.mock.calls.length > 0).toBe(row.looks);
  // Matters for the row that is written in: the look that was put off has to come once the caret
  // has left the field.
  field.blur();
  wait();
  expect(onFound).toHaveBeenCalled();
});

test('the copy of a draft, also of a long one, goes as soon as the draft is sent', () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  keepDrafts(Promise.resolve());
  const copies = () => Object.keys(localStorage);
  // 90,000 characters are more than ROOM_LENGTH, which is 32,768, so this draft also opens the
  // overflow.
  storeDraft(KEY, 'Call Mina '.repeat(9000));
  vi.advanceTimersByTime(2000);
  expect(copies()).toEqual([expect.stringMatching(/^nefo-open-page-/)]);
  // After the long copy, the pause has grown from 2000 to over 90,000 ms, so this text just waits.
  // Sending it must not wait for that timer, and copies at once.
  storeDraft(KEY, 'Call Ada');
  storeDraft(KEY, null);
  expect(copies()).toEqual([]);
});

test('the words beside a picture are copied as soon as any, and come back with it', () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  keepDrafts(Promise.resolve());
  const thought = 'board-thought-draft:1';
  const src = `data:image/png;base64,${'A'.repeat(400_000)}`;
  const write = (content: string) => JSON.stringify({ content, images: [{ src }] });
  // Were the picture part of the copy, the pause after the first round would exceed 400,000 ms,
  // and the second round would find no new words after 2000 ms.
  for (const content of ['The', 'The view']) {
    storeDraft(thought, write(content));
    vi.advanceTimersByTime(2000);
    // The draft is JSON inside JSON, so an escaped quote follows the content. The backslash keeps
    // "The" from matching "The view".
    expect(Object.values(localStorage).join()).toContain(`${content}\\`);
  }
  closeWindow('Call Mina');
  expect(readDraft(thought)).toBe(write('The view'));
});

test('a page that is too busy to hear that it closes leaves a copy of its drafts', () => {
  keepDrafts(Promise.resolve());
  storeDraft(KEY, 'Call Mina');
  window.dispatchEvent(new Event('beforeunload', { cancelable: true }));
  // No pagehide follows. The one copy left is that of an open page, which others find as they
  // would after a crash.
  expect(Object.values(localStorage)).toEqual([JSON.stringify({ [KEY]: 'Call Mina' })]);
});

test('a page takes over the drafts of a crashed one, and not of one that loads at the same time', async () => {
  const leaveCopy = (page: string, text: string) =>
    localStorage.setItem(`nefo-open-page-${page}`, JSON.stringify({ [KEY]: text }));
  leaveCopy('crashed', 'Call Mina');
  const held: LockInfo[] = [];
  // The answer is fixed before the other page takes its lock and leaves its copy. So the first
  // answer lacks a lock whose copy is already there, and whoever trusted it alone would take that
  // page for a crashed one.
  const query = vi.spyOn(navigator.locks, 'query').mockImplementation(async () => {
    const before = [...held];
    leaveCopy('loading', 'Ask Ada');
    held.push({ name: 'nefo-open-page-loading' });
    return { held: before };
  });
  onTestFinished(() => query.mockRestore());
  keepDrafts(Promise.resolve());
  await vi.waitFor(async () => expect(await findDraft(KEY)).toBe('Call Mina'));
  storeDraft(KEY, null);
  // With its own draft gone, this page would now take over "Ask Ada" if it counted the loading
  // page as crashed.
  expect(readDraft(KEY)).toBeNull();
});

test.each<[string, DraftKey, string | null]>([
  ['the latest words', 'first-draft', 'Call Mina and Ada'],
  ['nothing of a text that was sent', 'second-draft', null],
])(
  'after a crash, a page finds %s, though page storage holds older ones',
  async (_what, key, latest) => {
    const pause = () => new Promise((resolve) => setTimeout(resolve, 200));
    // A pageshow copies at once, without the pause of 2000 ms.
    const copy = () => window.dispatchEvent(new Event('pageshow'));
    keepDrafts(Promise.resolve());
    storeDraft(key, 'Call Mina');
    copy();
    const onDisk = { ...localStorage };
    storeDraft(key, latest);
    copy();
    // The database is written without anyone waiting for it, so it gets some time before the
    // crash.
    await pause();

    sessionStorage.clear();
    // Page storage falls back to "Call Mina", so the latest state can come only from the database.
    // For the sent text, that state is an empty set of drafts, which is noted because something
    // was written before.
    Object.assign(localStorage, onDisk);
    // This page still holds the lock of its former copier. Without the mock, that copier would not
    // count as crashed.
    const query = vi.spyOn(navigator.locks, 'query').mockResolvedValue({ held: [] });
    onTestFinished(() => query.mockRestore());
    keepDrafts(Promise.resolve());
    await pause();
    expect(await findDraft(key)).toBe(latest);
  },
);

test.each([
  ['keeps its drafts', 'first', 'Call Mina'],
  ['loses them if the device was cleared while it slept', 'second', null],
])('a tab that is reset %s', (_what, clearing, left) => {
  sessionStorage.setItem('tavrin-cleared', 'first');
  localStorage.setItem('tavrin-cleared', clearing);
  storeDraft(KEY, 'Call Mina');
  // Must leave the tab's mark in place: if it were gone, it would differ from the device's mark,
  // and the first row would lose its draft, too.
  forgetTab();
  forgetFormerUser();
  expect(readDraft(KEY)).toBe(left);
});
