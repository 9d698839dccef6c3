import { createUuid } from '../utils/createUuid';
import { listenToStorage, readText } from './storedText';

/** Null stands for a key that is not stored. */
export type Texts = ReadonlyMap<string, string | null>;

/** While texts are replaced, it holds the journal's id. */
const MARK_KEY = 'tavrin-import';
const DONE = 'done';
const ARRIVAL_MS = 10_000;

/**
 * Stores all of these texts, or throws and leaves everything as it was. Nothing is announced: the page
 * has to be loaded anew.
 */
export function replaceTexts(next: Texts): Promise<void> {
  return holdLock(async () => {
    const id = createUuid();
    // Where the browser keeps no database, the texts are safe from all but a window that closes.
    await openJournal((journal) => journal.put(readTexts(next), id)).catch(console.warn);
    const before = readTexts(next);
    try {
      localStorage.setItem(MARK_KEY, id);
      storeTexts(before, next);
      // A window that closes now may still lose its last writes, so the next one drops the journal.
      localStorage.setItem(MARK_KEY, DONE);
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
  // By then, all that another window has written is here.
  listenToStorage((key) => {
    if (key === MARK_KEY) setTimeout(settleReplacement, ARRIVAL_MS);
  });
}

async function settleReplacement() {
  if (readText(MARK_KEY) === null) return;
  // The browser frees the lock of a window that closes, but not of one that is still at it.
  await holdLock(undoReplacement, { ifAvailable: true });
}

async function undoReplacement() {
  const id = localStorage.getItem(MARK_KEY);
  if (id === null) return;
  if (id === DONE) return dropJournal();
  const before = await openJournal<Texts | undefined>((journal) => journal.get(id));
  if (before) storeTexts(readTexts(before), before);
  localStorage.setItem(MARK_KEY, DONE);
  location.reload();
}

async function holdLock(run: () => Promise<void>, options: LockOptions = {}) {
  // Pages without a secure origin have no locks. Two windows rarely do this at once.
  if (!navigator.locks) return run();
  await navigator.locks.request(JOURNAL, options, (lock) => (lock ? run() : undefined));
}

const readTexts = (texts: Texts): Texts =>
  new Map([...texts.keys()].map((key) => [key, localStorage.getItem(key)]));

/** What shrinks goes first, so that there is never less room than before or after. */
function storeTexts(old: Texts, next: Texts) {
  const growth = (key: string) => (next.get(key)?.length ?? 0) - (old.get(key)?.length ?? 0);
  for (const key of [...next.keys()].sort((a, b) => growth(a) - growth(b))) {
    const text = next.get(key) ?? null;
    if (text === localStorage.getItem(key)) continue;
    if (text === null) localStorage.removeItem(key);
    else localStorage.setItem(key, text);
  }
}

function dropJournal() {
  localStorage.removeItem(MARK_KEY);
  indexedDB.deleteDatabase(JOURNAL);
}

const JOURNAL = 'tavrin-import';

/** Holds the old texts, since page storage has no room for them beside the new ones. */
async function openJournal<Result>(
  ask: (journal: IDBObjectStore) => IDBRequest<Result>,
): Promise<Result> {
  const opening = indexedDB.open(JOURNAL);
  opening.onupgradeneeded = () => void opening.result.createObjectStore('texts');
  const database = await new Promise<IDBDatabase>((resolve, reject) => {
    opening.onsuccess = () => resolve(opening.result);
    opening.onerror = () => reject(opening.error);
  });
  const transaction = database.transaction('texts', 'readwrite');
  const request = ask(transaction.objectStore('texts'));
  return new Promise<Result>((resolve, reject) => {
    transaction.oncomplete = () => resolve(request.result);
    transaction.onabort = () => reject(transaction.error);
  }).finally(() => database.close());
}
