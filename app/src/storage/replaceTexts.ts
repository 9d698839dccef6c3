import { createUuid } from '../utils/createUuid';
import { putText } from '../utils/putText';
import { holdLock } from './holdLock';
import { listenToStorage, readText, writeText } from './storedText';

/** Null stands for a key that is not stored. */
export type Texts = ReadonlyMap<string, string | null>;

/** Names the lock, the cache with the old texts, and the key that holds their id while they are replaced. */
export const IMPORT_KEY = 'tavrin-import';
const DONE = 'done';
const ARRIVAL_MS = 10_000;

/**
 * Stores all of these texts, or throws and leaves everything as it was. Nothing is announced: the page
 * has to be loaded anew.
 */
export function replaceTexts(next: Texts): Promise<void> {
  return holdLock(IMPORT_KEY, async () => {
    const id = createUuid();
    // Without room for this copy, the old texts can still be put back after an error, but not after a window
    // that closes half-way.
    await writeJournal(id, readTexts(next)).catch(console.warn);
    const before = readTexts(next);
    try {
      // On this event, windows forget the changes that they would else put back over the new texts.
      writeText(IMPORT_KEY, id);
      storeTexts(before, next);
      // If this window closes now, its last writes may be lost. So the journal stays until another page has looked.
      localStorage.setItem(IMPORT_KEY, DONE);
    } catch (error) {
      storeTexts(next, before);
      dropJournal();
      throw error;
    }
  });
}

/** Puts everything back that a window had begun to replace when it closed. */
export function undoBrokenReplacements() {
  settleReplacement();
  // After this pause, all that another window has written has arrived here.
  listenToStorage((key) => {
    if (key === IMPORT_KEY) setTimeout(settleReplacement, ARRIVAL_MS);
  });
}

async function settleReplacement() {
  if (readText(IMPORT_KEY) === null) return;
  // A window that is still replacing texts holds the lock.
  await holdLock(IMPORT_KEY, undoReplacement, { ifAvailable: true });
}

async function undoReplacement() {
  const id = localStorage.getItem(IMPORT_KEY);
  if (id === null) return;
  if (id === DONE) return dropJournal();
  // If the old texts can't be read now, they are given up: later, they would replace newer work.
  const before = await readJournal(id).catch(console.warn);
  if (before) storeTexts(readTexts(before), before);
  localStorage.setItem(IMPORT_KEY, DONE);
  location.reload();
}

const readTexts = (texts: Texts): Texts =>
  new Map([...texts.keys()].map((key) => [key, localStorage.getItem(key)]));

/** Stores texts that shrink first, so that storage is never fuller than before or afterwards. */
function storeTexts(old: Texts, next: Texts) {
  const growth = (key: string) => (next.get(key)?.length ?? 0) - (old.get(key)?.length ?? 0);
  for (const key of [...next.keys()].sort((a, b) => growth(a) - growth(b))) {
    const text = next.get(key) ?? null;
    if (text === localStorage.getItem(key)) continue;
    if (text === null) localStorage.removeItem(key);
    else putText(localStorage, key, text);
  }
}

/** Keeps the old texts in a cache, since page storage has no room for them beside the new ones. */
async function writeJournal(id: string, texts: Texts) {
  const journal = await caches.open(IMPORT_KEY);
  await journal.put(getAddress(id), new Response(JSON.stringify([...texts])));
}

async function readJournal(id: string): Promise<Texts | undefined> {
  const texts = await caches.match(getAddress(id));
  return texts && new Map(await texts.json());
}

function dropJournal() {
  localStorage.removeItem(IMPORT_KEY);
  // Pages without a secure origin have no caches.
  window.caches?.delete(IMPORT_KEY);
}

/** A cache takes only web addresses, even on a page from a file. This one is never requested. */
const getAddress = (id: string) => `https://tavrin.invalid/${id}`;
