import { getDesktopBridge } from '../bridge/pageHost';
import { createUuid } from '../utils/createUuid';
import { keepOverflow, openOverflow, readOverflow } from './draftOverflow';
import { joinPictures, keepPictures, splitPictures } from './draftPictures';
import { ROOM_LENGTH, writeDrafts } from './draftRoom';
import { holdLock } from './holdLock';
import { quietStorage } from './quietStorage';
import { parseOr, readText } from './storedText';

/** Tabs store other things, too. Only what has this word in its key outlives a closed or crashed page. */
export type DraftKey = `${string}draft${string}`;

type Drafts = Record<string, string>;

/** A page that closes leaves its drafts under a key that begins with this. */
const CLOSED = 'nefo-closed-page-';
/**
 * An open page keeps a copy of its drafts under such a key, in case it crashes. As long as it lives, it holds
 * a lock of the same name.
 */
const OPEN = 'nefo-open-page-';
/** Tells the next page of the same tab under which key its drafts were put aside. */
const LEFT = 'nefo-left-page';

const COPY_PAUSE_MS = 2000;
/** By then, tabs that were loaded again together have taken back their own copies. */
const RELOAD_MS = 4000;

const isDraft = (key: string): key is DraftKey => key.includes('draft');
/** Whether a key of this tab holds a draft, or tells where their copy is. */
export const isOfDrafts = (key: string) => isDraft(key) || key === LEFT;

/**
 * Reads a text that was written but not sent yet. Each tab has its own; a new tab takes over that of a closed one.
 */
export function readDraft(key: DraftKey): string | null {
  return readText(key, 'session') ?? takeOver(key);
}

/** Stores a draft, or forgets it for null. Only its own editor shows it, so no window is told. */
export function storeDraft(key: DraftKey, text: string | null) {
  try {
    if (text === null) sessionStorage.removeItem(key);
    else sessionStorage.setItem(key, text);
  } catch {
    // Without room for it, the draft lasts as long as the page.
  }
  // With a full storage, there is no room for it.
  if (text && text.length > ROOM_LENGTH) openOverflow();
  copySoon(text === null);
}

/**
 * The browser deletes a tab's storage when the tab is closed, so each page that closes leaves a copy of its
 * drafts in the storage that all windows share.
 */
export function keepDrafts() {
  takeBack();
  window.addEventListener('pageshow', () => {
    isGone = false;
    copyNow();
  });
  window.addEventListener('pagehide', leaveDrafts);
  window.addEventListener('beforeunload', leaveDrafts);
  // Pages without a secure origin have no locks, and without these no other page could
  // tell whether this one has crashed.
  if (!navigator.locks) return;
  ({ copySoon, copyNow } = createCopier());
  void findCrashed();
}

/** Runs when the page closes. An editor that stores a draft only then calls this once more. */
export function leaveDrafts(event: Event) {
  isGone = false;
  const isClosing = event.type === 'pagehide';
  const isLeft = copyNow(isClosing);
  isGone = isClosing;
  if (!isLeft && !isClosing) askBeforeLeaving(event);
}

/** Lets the browser ask whether to leave the page. The desktop application would stay open without a question. */
export function askBeforeLeaving(event: Event) {
  if (!getDesktopBridge()) event.preventDefault();
}

/** Calls back once an empty editor can read the drafts of crashed pages, and after a reload those of closed ones. */
export function listenToDrafts(onFound: () => void): () => void {
  listeners.add(onFound);
  // The editor may have loaded while they were found.
  if (crashed.size) onFound();
  return () => void listeners.delete(onFound);
}

const listeners = new Set<() => void>();
/** The names under which crashed pages have left drafts, with the drafts if they found no room in page storage. */
const crashed = new Map<string, string | null>();

/** While other tabs may be loading again, too, their copies look like those of closed pages. */
let isTooEarly = false;

async function findCrashed() {
  const [load] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
  isTooEarly = load?.type === 'reload';
  if (isTooEarly) await new Promise((resolve) => setTimeout(resolve, RELOAD_MS));
  isTooEarly = false;
  const overflow = await readOverflow();
  // Looked up before the locks: a page that leaves its first copy in between would seem to have crashed.
  const copies = Object.keys(localStorage).filter((name) => name.startsWith(OPEN));
  const { held = [] } = await navigator.locks.query();
  const open = new Set(held.map(({ name }) => name));
  for (const name of copies) if (!open.has(name)) crashed.set(name, null);
  for (const { page, text } of overflow) {
    if (open.has(page)) continue;
    // The page may have found room for later words before it closed.
    const isLatest = [null, splitPictures(text).words].includes(readText(page));
    if (isLatest) crashed.set(page, text);
    else void keepOverflow(page, null);
  }
  for (const listener of listeners) listener();
}

let copySoon = (_isShorter = false) => {};
/** Runs before a page closes, and while it does. Answers whether there is room for its drafts. */
let copyNow = (isClosing = false) => {
  const isLeft = putAside();
  if (!isClosing) takeBack();
  return isLeft;
};
/**
 * Set when the page closes and has put its drafts aside. The browser hides the page only after that, which
 * must not start another copy.
 */
let isGone = false;

function createCopier() {
  const name = OPEN + createUuid();
  let timer: number | undefined;
  let pause = COPY_PAUSE_MS;
  let isCopied = true;
  // Without the lock, other pages would take the first copy for that of a crashed page.
  void holdLock(name, () => new Promise(() => {}));

  const copy = () => {
    clearTimeout(timer);
    timer = undefined;
    if (isGone) return true;
    isCopied = putAside(name);
    const { length } = readText(name) ?? '';
    void keepOverflow(name, isCopied ? null : JSON.stringify(readOwn()));
    // The more a page stores, the later the browser writes it to the disk, and other changes wait with it.
    pause = Math.max(COPY_PAUSE_MS, length);
    return isCopied;
  };
  document.addEventListener('visibilitychange', () => {
    // A phone may end a hidden page without telling it.
    if (document.hidden && timer !== undefined) copy();
  });
  return {
    /**
     * The browser ends a busy page without telling it that it closes, so the copy that is made before stays, as if
     * for a crash. So does one that found no room, since the page may end before it has made another.
     */
    copyNow: (isClosing = false) => (isClosing && isCopied && putAside()) || copy(),
    copySoon(isShorter = false) {
      if (isShorter) {
        clearTimeout(timer);
        timer = undefined;
        pause = COPY_PAUSE_MS;
      }
      timer ??= window.setTimeout(copy, pause);
    },
  };
}

/**
 * Copies this tab's drafts to the storage that all windows share. Answers false when there is no room for all of
 * them: then at least the texts are copied, without their pictures.
 */
function putAside(name = CLOSED + createUuid()): boolean {
  const drafts = readOwn();
  const hasDrafts = Object.keys(drafts).length > 0;
  if (!hasDrafts || readText(LEFT, 'session') !== name) takeBack();
  if (!hasDrafts) return true;
  const { words, pictures } = splitPictures(JSON.stringify(drafts));
  try {
    sessionStorage.setItem(LEFT, name);
    quietStorage.removeItem(name);
    writeDrafts(name, words);
    keepPictures(name, pictures);
    return true;
  } catch {
    return false;
  }
}

const readOwn = (): Drafts =>
  Object.fromEntries(Object.entries(sessionStorage).filter(([key]) => isDraft(key)));

/**
 * Removes the copy that this tab has left: the tab goes on, for instance after a reload, and still has its drafts.
 */
function takeBack() {
  const name = readText(LEFT, 'session');
  if (name === null) return;
  removeCopy(name);
  void keepOverflow(name, null);
  sessionStorage.removeItem(LEFT);
}

function removeCopy(name: string) {
  quietStorage.removeItem(name);
  keepPictures(name, []);
}

function takeOver(key: string): string | null {
  if (isTooEarly) return null;
  try {
    for (const name of new Set([...crashed.keys(), ...Object.keys(localStorage)])) {
      if (!name.startsWith(CLOSED) && !crashed.has(name)) continue;
      const overflow = crashed.get(name) ?? null;
      const { [key]: text, ...others } = parseOr<Drafts>(overflow ?? readText(name), {});
      if (text === undefined) continue;
      const whole = joinPictures(name, text);
      sessionStorage.setItem(key, whole);
      const rest = Object.keys(others).length ? JSON.stringify(others) : null;
      if (overflow !== null) {
        crashed.set(name, rest);
        void keepOverflow(name, rest);
      }
      if (overflow === null && rest) quietStorage.setItem(name, rest);
      else removeCopy(name);
      // This page may crash, too, before anything is typed here.
      copyNow();
      return whole;
    }
  } catch {
    // The browser refuses this page its storage.
  }
  return null;
}
