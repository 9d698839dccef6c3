import { isOfDrafts } from './draftCopies';
import { CLEARED_KEY } from './formerUser';
import { readText, writeText } from './storedText';

/** Marks, kept for this tab, that a page was already reloaded because a screen did not load. */
const key = (name: string) => `nefo-lazy-retry:${name}`;

/** Answers whether the page may be reloaded for this screen, which is once. */
export function markReload(name: string): boolean {
  if (readText(key(name), 'session') === '1') return false;
  try {
    writeText(key(name), '1', 'session');
    return true;
  } catch {
    // Without a mark the page would reload for ever.
    return false;
  }
}

export function removeReloadMark(name: string) {
  if (readText(key(name), 'session')) writeText(key(name), null, 'session');
}

/**
 * Deletes what only this tab holds, so that a page that stays broken starts afresh. Stored records and unsent
 * texts stay, and so does the mark by which the next page knows that these texts are the present user's.
 */
export function forgetTab() {
  try {
    for (const key of Object.keys(sessionStorage)) {
      if (!isOfDrafts(key) && key !== CLEARED_KEY) sessionStorage.removeItem(key);
    }
    // Only earlier versions stored this.
    localStorage.removeItem('nefo-entry-recovery:main');
  } catch {
    // Without storage there is nothing to forget.
  }
}
