import { getDesktopBridge } from '../bridge/pageHost';
import { createUuid } from '../utils/createUuid';
import { quietStorage } from './quietStorage';
import { parseOr, readText } from './storedText';

type Drafts = Record<string, string>;

/** Begins the key of what somebody was still writing when a page closed. */
const CLOSED = 'nefo-closed-page-';
/** Tells the next page of the same tab under which key its drafts were put aside. */
const LEFT = 'nefo-left-page';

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
}

/** A closed tab takes its storage along, so each page that goes leaves a copy of its drafts. */
export function keepDrafts() {
  takeBack();
  window.addEventListener('pageshow', takeBack);
  window.addEventListener('pagehide', leaveDrafts);
  window.addEventListener('beforeunload', leaveDrafts);
}

/** Whoever adds to the drafts while the page goes calls this once more. */
export function leaveDrafts(event: Event) {
  takeBack();
  const isLeft = putAside();
  if (event.type !== 'beforeunload') return;
  // The browser asks the user. The desktop application would stay open and say nothing.
  if (!isLeft && !getDesktopBridge()) event.preventDefault();
  takeBack();
}

/** Answers false when there is no room. */
function putAside(): boolean {
  try {
    const drafts = Object.entries(sessionStorage).filter(([key]) => key.includes('draft'));
    if (!drafts.length) return true;
    const name = CLOSED + createUuid();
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
      if (!name.startsWith(CLOSED)) continue;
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
