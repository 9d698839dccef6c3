import { createDatabase } from './createDatabase';

const NAME = 'tavrin-drafts';

/**
 * Holds the drafts of open pages, also those that find no room in page storage. The browser gives databases far more, and
 * writes them to the disk at once.
 */
const run = createDatabase({
  name: NAME,
  stores: ['pages'],
  failure: 'drafts',
  durability: 'strict',
});

/** Is only created for the first text. */
let search: Promise<boolean> | undefined;
const isThere = () => {
  search ??= findDatabase().catch(() => false);
  return search;
};

async function findDatabase() {
  // Older browsers can't list their databases.
  const databases = await indexedDB.databases?.();
  return !databases || databases.some(({ name }) => name === NAME);
}

let isOpened = false;

/** Opens the database. At the end of a page, that would take too long. */
export function openOverflow() {
  if (!isOpened) run('pages', 'readonly', (pages) => pages.count()).catch(console.warn);
  isOpened = true;
}

type Entry = { page: string; text: string };

/** Keeps the drafts of a page, or drops them for null. */
export async function keepOverflow(page: string, text: string | null) {
  if (text !== null) search = Promise.resolve(true);
  if (!(await isThere())) return;
  await run('pages', 'readwrite', (pages) => {
    const request = text === null ? pages.delete(page) : pages.put({ page, text }, page);
    // The page may close before it hears of the result, and the browser would take the change back.
    pages.transaction.commit();
    return request as IDBRequest;
  }).catch(console.warn);
}

export async function readOverflow(): Promise<Entry[]> {
  if (!(await isThere())) return [];
  return run<Entry[]>('pages', 'readonly', (pages) => pages.getAll()).catch(() => []);
}
