/**
 * Writes to page storage. Where there is no room, the titles of links give way, for they can be fetched
 * again. The shell also sends this function to pages as text, so it refers to nothing outside of itself.
 */
export function putText(storage: Storage, key: string, text: string) {
  const LINKS_KEY = 'nefo-link-metadata';
  try {
    storage.setItem(key, text);
  } catch (error) {
    const links = storage.getItem(LINKS_KEY);
    const isFull = /quota/i.test((error as Error).name);
    if (!isFull || (links === null && key !== LINKS_KEY)) throw error;
    storage.removeItem(LINKS_KEY);
    // The browser tells only the other windows.
    const change = { key: LINKS_KEY, oldValue: links, newValue: null, storageArea: storage };
    window.dispatchEvent(new StorageEvent('local-storage', change));
    // The titles themselves are collected anew from here on.
    if (key !== LINKS_KEY) storage.setItem(key, text);
  }
}

/** Unlike a storage that the browser refuses. Browsers have several names for it. */
export const isLackOfRoom = (error: unknown): boolean =>
  error instanceof DOMException && /quota/i.test(error.name);
