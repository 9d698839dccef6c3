import type { ShellPage } from '../runtime/desktopRuntime';

/**
 * A key in page storage that exists from the first start on. It doesn't begin like the user's keys,
 * so it stays when these are deleted.
 */
export const STORAGE_MARK = 'tavrin-storage-mark';

const MOST_LOADS = 2;
/** A page of the browser itself, since any other one may open in the same process, which lacks the storage. */
const PAGE_ELSEWHERE = 'chrome://histograms';

const searches = new WeakMap<ShellPage, Promise<void>>();

/**
 * On a busy machine, Chromium may open a page from a file with an empty storage of its own, and
 * whatever is stored there gets lost. Such a page lacks the mark. It is loaded again in another
 * process, which takes a detour over a page from elsewhere. At the very first start no page has the
 * mark, so it is set here.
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

/** Answers whether the mark was there, and sets it. A page that can't use storage counts as having it. */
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
