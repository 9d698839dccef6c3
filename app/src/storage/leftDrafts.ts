import { CLOSED, type Drafts, OPEN, removeCopy, removeTexts } from './draftCopies';
import { keepOverflow, readOverflow } from './draftOverflow';
import { joinPictures } from './draftPictures';
import { holdLock } from './holdLock';
import { quietStorage } from './quietStorage';
import { parseOr, readText } from './storedText';

/** Tabs that are opened or loaded again together have all read their drafts by then. */
const START_MS = 4000;

/**
 * Comes before the key of a draft, in the key of the day for which it is meant. A tab that takes over the draft takes
 * over its day, too.
 */
export const DAY_OF = 'nefo-day-of-';

/** The names under which crashed pages have left drafts, with the drafts if the database knows them. */
const crashed = new Map<string, string | null>();
const listeners = new Set<() => void>();

/** Makes one draft of those that two pages have left. Null leaves the other one until the first is sent. */
export type JoinDrafts = (one: string, other: string) => string | null;

/** Whether this page may take over drafts. */
let hasTurn = false;
let turn: Promise<void> | undefined;

const wait = () => new Promise<void>((resolve) => void setTimeout(resolve, START_MS));

const [load] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
/**
 * When the browser starts with its former tabs, or loads several again, each first takes back its own drafts. Until
 * then, these look like those of a closed page.
 */
const othersAreBack = load && load.type !== 'navigate' ? wait() : Promise.resolve();

/** Calls back at once, and whenever an empty editor may find a draft that another page has left. */
export function listenToDrafts(onFound: () => void): () => void {
  listeners.add(onFound);
  onFound();
  return () => void listeners.delete(onFound);
}

function tell() {
  for (const listener of listeners) listener();
}

/** Words that appear in the field where the caret is would be joined by the next ones. */
const isWriting = () => !!document.activeElement?.matches('input, textarea, [contenteditable]');

/** Runs when the page starts. */
export async function findCrashed(atRest: Promise<void>) {
  // Whoever closes a window in mid-sentence may go on in one that has been open for long.
  const look = () => Object.keys(localStorage).some((name) => name.startsWith(CLOSED)) && tell();
  window.addEventListener('focus', look);
  const lookAtRest = () => {
    if (isWriting()) setTimeout(lookAtRest, START_MS);
    else if (document.hasFocus()) look();
  };
  // The tab that was closed may have been behind this one. If it only loads again, it takes its drafts back.
  window.addEventListener('storage', ({ key, newValue }) => {
    if (!key?.startsWith(CLOSED) || !newValue) return;
    setTimeout(lookAtRest, START_MS);
  });
  await othersAreBack;
  const listCopies = () => Object.keys(localStorage).filter((name) => name.startsWith(OPEN));
  // The start of a page doesn't wait for a database that hardly any has.
  if (!listCopies().length) await atRest;
  const overflow = await readOverflow();
  // Looked up before the locks: a page that leaves its first copy in between would seem to have crashed.
  const copies = listCopies();
  const { held = [] } = await navigator.locks.query();
  const open = new Set(held.map(({ name }) => name));
  for (const name of copies) if (!open.has(name)) crashed.set(name, null);
  for (const { page, text } of overflow) {
    if (open.has(page)) continue;
    if (text !== '{}') crashed.set(page, text);
    else {
      crashed.delete(page);
      removeCopy(page);
    }
  }
  if (crashed.size) tell();
}

/** Resolves once this page may take over the drafts that it has found, if there are any. */
export const whenTurn = () => turn;

/** Moves the draft of a closed or crashed page to this tab. */
export function takeOver(key: string, join: JoinDrafts = () => null): string | null {
  let taken: string | null = null;
  try {
    for (const name of new Set([...crashed.keys(), ...Object.keys(localStorage)])) {
      if (!name.startsWith(CLOSED) && !crashed.has(name)) continue;
      const overflow = crashed.get(name) ?? null;
      const drafts = parseOr<Drafts>(overflow ?? readText(name), {});
      const { [key]: text, [DAY_OF + key]: day, ...others } = drafts;
      if (text === undefined) continue;
      // Pages without a secure origin have no locks and can't wait for each other.
      if (!hasTurn && navigator.locks) {
        turn ??= waitForTurn();
        return null;
      }
      const whole = joinPictures(name, text);
      // A duplicated tab leaves the same words as the other one.
      const next: string | null = taken === null || taken === whole ? whole : join(taken, whole);
      if (next === null) continue;
      sessionStorage.setItem(key, next);
      if (day) sessionStorage.setItem(DAY_OF + key, day);
      taken = next;
      const rest = Object.keys(others).length ? JSON.stringify(others) : null;
      if (overflow !== null) {
        crashed.set(name, rest);
        void keepOverflow(name, rest);
      }
      if (!rest) removeTexts(name);
      else if (overflow === null) quietStorage.setItem(name, rest);
    }
  } catch {
    // The browser refuses this page its storage.
  }
  return taken;
}

/**
 * Tabs that are opened together take over drafts one after another. Each hears only later what another one has taken,
 * and the same words would be sent twice.
 */
async function waitForTurn() {
  await othersAreBack;
  await new Promise<void>((resolve) => {
    const take = () => {
      hasTurn = true;
      resolve();
      tell();
      return wait();
    };
    void holdLock('tavrin-taking-drafts', take);
  });
}
