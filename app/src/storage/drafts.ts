import { getDesktopBridge } from '../bridge/pageHost';
import { createUuid } from '../utils/createUuid';
import { writeDrafts } from './draftRoom';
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
  isGone = event.type === 'pagehide';
  if (isGone) {
    takeBack();
    putAside();
  } else if (!copyNow()) askBeforeLeaving(event);
}

/** Lets the browser ask whether to leave the page. The desktop application would stay open without a question. */
export function askBeforeLeaving(event: Event) {
  if (!getDesktopBridge()) event.preventDefault();
}

/** Calls back when drafts of a crashed page were found, which an empty editor can read now. */
export function listenToDrafts(onFound: () => void): () => void {
  listeners.add(onFound);
  return () => void listeners.delete(onFound);
}

const listeners = new Set<() => void>();
const crashed = new Set<string>();

async function findCrashed() {
  const { held = [] } = await navigator.locks.query();
  const open = new Set(held.map(({ name }) => name));
  for (const name of Object.keys(localStorage)) {
    if (name.startsWith(OPEN) && !open.has(name)) crashed.add(name);
  }
  if (crashed.size) for (const listener of listeners) listener();
}

let copySoon = (_isShorter = false) => {};
/**
 * Runs before a page closes, and answers whether there is room for its drafts. The browser ends a busy page
 * without telling it that it closes, so this copy stays, as if for a crash.
 */
let copyNow = () => {
  const isLeft = putAside();
  takeBack();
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
  let isHeld = false;

  const copy = () => {
    clearTimeout(timer);
    timer = undefined;
    if (isGone) return true;
    takeBack();
    const isCopied = putAside(name);
    const { length } = readText(name) ?? '';
    if (length && !isHeld) void holdLock(name, () => new Promise(() => {}));
    isHeld ||= length > 0;
    // The more a page stores, the later the browser writes it to the disk, and other changes wait with it.
    pause = Math.max(COPY_PAUSE_MS, length);
    return isCopied;
  };
  document.addEventListener('visibilitychange', () => {
    // A phone may end a hidden page without telling it.
    if (document.hidden && timer !== undefined) copy();
  });
  return {
    copyNow: copy,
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
  const drafts = Object.entries(sessionStorage).filter(([key]) => isDraft(key));
  if (!drafts.length) return true;
  const text = JSON.stringify(Object.fromEntries(drafts));
  const left = [text, text.replace(PICTURES, '')].find((text) => {
    try {
      writeDrafts(name, text);
      sessionStorage.setItem(LEFT, name);
      return true;
    } catch {
      return false;
    }
  });
  return left === text;
}

const PICTURES = /data:image\/[^"\\]{1000,}/g;

/**
 * Removes the copy that this tab has left: the tab goes on, for instance after a reload, and still has its drafts.
 */
function takeBack() {
  const name = readText(LEFT, 'session');
  if (name === null) return;
  quietStorage.removeItem(name);
  sessionStorage.removeItem(LEFT);
}

function takeOver(key: string): string | null {
  try {
    for (const name of Object.keys(localStorage)) {
      if (!name.startsWith(CLOSED) && !crashed.has(name)) continue;
      const { [key]: text, ...others } = parseOr<Drafts>(readText(name), {});
      if (text === undefined) continue;
      sessionStorage.setItem(key, text);
      if (Object.keys(others).length) quietStorage.setItem(name, JSON.stringify(others));
      else quietStorage.removeItem(name);
      // This page may crash, too, before anything is typed here.
      copyNow();
      return text;
    }
  } catch {
    // The browser refuses this page its storage.
  }
  return null;
}
