import type { ShellPage } from '../runtime/desktopRuntime';

/** Stands in page storage from the first start on. Without the beginning of the user's keys, it stays there. */
export const STORAGE_MARK = 'tavrin-storage-mark';

const MOST_LOADS = 2;
const PAGE_ELSEWHERE = 'data:text/html,';

const searches = new WeakMap<ShellPage, Promise<void>>();

/**
 * On a busy machine, Chromium may open a page from a file with an empty storage of its own, and what is
 * stored there reaches nobody. Such a page lacks the mark and is loaded again in another process, to which
 * only the way over a page from elsewhere leads. At the very first start, the mark is made here.
 */
export function watchStorage(page: ShellPage) {
  page.onLoad(() => {
    if (searches.has(page)) return;
    const search = findStorage(page).finally(() => searches.delete(page));
    searches.set(page, search);
  });
}

/** Settles at once, unless the page has just loaded. */
export const whenStorageIsFound = async (page: ShellPage) => searches.get(page);

export const isSearchingStorage = (page: ShellPage) => searches.has(page);

async function findStorage(page: ShellPage) {
  for (let loads = 0; !(await takeMark(page)) && loads < MOST_LOADS; loads++) {
    const address = page.getAddress();
    await page.load(PAGE_ELSEWHERE);
    await page.load(address);
  }
}

/** Answers whether it was there, and leaves it there. A page without storage has nothing to look for. */
const takeMark = (page: ShellPage) =>
  page
    .run(
      `(() => {
        try {
          const isThere = localStorage.getItem('${STORAGE_MARK}') !== null;
          if (!isThere) localStorage.setItem('${STORAGE_MARK}', '1');
          return isThere;
        } catch {
          return true;
        }
      })()`,
    )
    .catch(() => true);
