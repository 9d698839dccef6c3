import { getDesktopBridge } from '../bridge/pageHost';
import { createUuid } from '../utils/createUuid';
import { OPEN, putAside, readOwn, takeBack, takeBackFormer } from './draftCopies';
import { keepOverflow, openOverflow } from './draftOverflow';
import { ROOM_LENGTH } from './draftRoom';
import { holdLock } from './holdLock';
import { findCrashed, type JoinDrafts, takeOver, whenTurn } from './leftDrafts';
import { readText } from './storedText';

/** Tabs store other things, too. Only what has this word in its key outlives a closed or crashed page. */
export type DraftKey = `${string}draft${string}`;

const COPY_PAUSE_MS = 2000;

/**
 * Reads a text that was written but not sent yet. Each tab has its own; a new tab takes over that of a closed one.
 */
export function readDraft(key: DraftKey, join?: JoinDrafts): string | null {
  const own = readText(key, 'session');
  if (own !== null) return own;
  const left = takeOver(key, join);
  // This page may crash, too, before anything is typed here.
  if (left !== null) copyNow();
  return left;
}

/** Reads a draft once, for a caller that can wait until this tab may take over those of others. */
export async function findDraft(key: DraftKey) {
  readDraft(key);
  await whenTurn();
  return readDraft(key);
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
export function keepDrafts(atRest: Promise<void>) {
  takeBackFormer();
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
  void findCrashed(atRest);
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
function askBeforeLeaving(event: Event) {
  if (!getDesktopBridge()) event.preventDefault();
}

let copySoon = (_isSent = false) => {};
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
  let hasWritten = false;
  // Without the lock, other pages would take the first copy for that of a crashed page.
  void holdLock(name, () => new Promise(() => {}));

  const copy = () => {
    clearTimeout(timer);
    timer = undefined;
    if (isGone) return true;
    isCopied = putAside(name);
    const copied = readText(name) ?? '{}';
    // Page storage reaches the disk up to some minutes later. If the browser crashes, the former copy is there again, so
    // the database also has to know that nothing waits any more.
    const drafts = isCopied ? copied : JSON.stringify(readOwn());
    if (drafts !== '{}') hasWritten = true;
    if (hasWritten) void keepOverflow(name, drafts);
    // The more a page stores, the later the browser writes it to the disk, and other changes wait with it.
    pause = Math.max(COPY_PAUSE_MS, copied.length);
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
    /** The copy of a text goes as soon as that is sent, or a crash would bring its beginning back as a draft. */
    copySoon(isSent = false) {
      if (isSent) copy();
      else timer ??= window.setTimeout(copy, pause);
    },
  };
}
