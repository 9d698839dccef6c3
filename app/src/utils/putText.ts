/**
 * Writes to page storage. If it is full, the titles of links are deleted, as they can be fetched
 * again. The shell also sends this function to pages as text, so it must not refer to anything
 * outside.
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
    // The browser fires this event only in other windows.
    const change = { key: LINKS_KEY, oldValue: links, newValue: null, storageArea: storage };
    window.dispatchEvent(new StorageEvent('local-storage', change));
    // If the titles themselves did not fit, they are not stored, and fetched again from now on.
    if (key !== LINKS_KEY) storage.setItem(key, text);
  }
}

/** Whether storage is full, and not forbidden by the browser. Browsers use several names for that. */
export const isLackOfRoom = (error: unknown): boolean =>
  error instanceof DOMException && /quota/i.test(error.name);
