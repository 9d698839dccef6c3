import { getDesktopBridge } from '../bridge/pageHost';
import { createUuid } from '../utils/createUuid';
import { holdLock } from './holdLock';
import { quietStorage } from './quietStorage';
import { parseOr, readText } from './storedText';

type Drafts = Record<string, string>;

/** Begins the key of what somebody was still writing when a page closed. */
const CLOSED = 'nefo-closed-page-';
/** The same for an open page, in case it crashes. The page holds a lock of that name as long as it lives. */
const OPEN = 'nefo-open-page-';
/** Tells the next page of the same tab under which key its drafts were put aside. */
const LEFT = 'nefo-left-page';

const COPY_PAUSE_MS = 2000;

/** What is written but not sent yet belongs to its tab. A new one goes on with that of a closed tab. */
export function readDraft(key: string): string | null {
  return readText(key, 'session') ?? takeOver(key);
}

/** Only its editor shows a draft, so no window needs to hear of it. Null forgets it. */
export function storeDraft(key: string, text: string | null) {
  try {
    if (text === null) sessionStorage.removeItem(key);
    else sessionStorage.setItem(key, text);
  } catch {
    // Without room for it, the draft lasts as long as the page.
  }
  copySoon(text === null);
}

/** A closed tab takes its storage along, so each page that goes leaves a copy of its drafts. */
export function keepDrafts() {
  takeBack();
  window.addEventListener('pageshow', () => {
    isGone = false;
    takeBack();
  });
  window.addEventListener('pagehide', leaveDrafts);
  window.addEventListener('beforeunload', leaveDrafts);
  // Without locks, as on pages without a secure origin, nobody could tell whether a page has crashed.
  if (!navigator.locks) return;
  copySoon = createCopier();
  void findCrashed();
}

/** Whoever adds to the drafts while the page goes calls this once more. */
export function leaveDrafts(event: Event) {
  isGone = event.type === 'pagehide';
  takeBack();
  const isLeft = putAside();
  if (event.type !== 'beforeunload') return;
  if (!isLeft) askBeforeLeaving(event);
  takeBack();
  copySoon();
}

/** The browser asks the user. The desktop application would stay open and say nothing. */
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
/** A page that closes is hidden only after it has put its drafts aside. */
let isGone = false;

function createCopier() {
  const name = OPEN + createUuid();
  let timer: number | undefined;
  let pause = COPY_PAUSE_MS;
  let isHeld = false;

  const copy = () => {
    clearTimeout(timer);
    timer = undefined;
    if (isGone) return;
    takeBack();
    putAside(name);
    const { length } = readText(name) ?? '';
    if (length && !isHeld) void holdLock(name, () => new Promise(() => {}));
    isHeld ||= length > 0;
    // Browsers write to the disk the later the more they are given, and other changes wait there, too.
    pause = Math.max(COPY_PAUSE_MS, length);
  };
  document.addEventListener('visibilitychange', () => {
    // A phone may end a page that is out of sight, and the page hears no more of it.
    if (document.hidden && timer !== undefined) copy();
  });
  return (isShorter = false) => {
    if (isShorter) {
      clearTimeout(timer);
      timer = undefined;
      pause = COPY_PAUSE_MS;
    }
    timer ??= window.setTimeout(copy, pause);
  };
}

/** Answers false when there is no room. */
function putAside(name = CLOSED + createUuid()): boolean {
  try {
    const drafts = Object.entries(sessionStorage).filter(([key]) => key.includes('draft'));
    if (!drafts.length) return true;
    quietStorage.setItem(name, JSON.stringify(Object.fromEntries(drafts)));
    sessionStorage.setItem(LEFT, name);
    return true;
  } catch {
    return false;
  }
}

/** The tab goes on, as after a reload, and has its drafts still. */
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
      return text;
    }
  } catch {
    // The browser refuses this page its storage.
  }
  return null;
}
