import { getDesktopBridge } from '../bridge/pageHost';
import { createUuid } from '../utils/createUuid';
import { quietStorage } from './quietStorage';
import { readText } from './storedText';

/**
 * Holds a new id each time the device is cleared. A tab that slept or was closed then finds out by its own
 * copy of the old id.
 */
export const CLEARED_KEY = 'tavrin-cleared';

/**
 * The only keys that stay when the device passes to another account: nothing in them tells who used it
 * before. Every other key is removed, also one that is added to the code later.
 */
const KEPT_KEYS = [
  'nefo-language',
  'nefo-darkmode-v3',
  'nefo-shortcuts-v4',
  // The account that uses the device now.
  'nefo-sync-owner',
  'nefo-remember-me',
  'tavrin-session',
  // Marks by which tabs and the desktop application recognise the storage itself.
  CLEARED_KEY,
  'tavrin-storage-mark',
];

export const isOfFormerUser = (key: string) => !KEPT_KEYS.includes(key);

/**
 * Empties a tab that still holds texts of the former user, such as half a sentence, because it slept or was
 * closed when the device was cleared. To be called before any screen reads its drafts.
 */
export function forgetFormerUser() {
  if (isOfFormerTime()) emptyTab();
  // Screens still hold such texts in memory, so the page is loaded anew. A page that the browser kept for its
  // back button has heard no event, and looks when it is shown again.
  const look = () => isOfFormerTime() && location.reload();
  window.addEventListener('storage', ({ key }) => key === CLEARED_KEY && look());
  window.addEventListener('pageshow', ({ persisted }) => persisted && look());
}

/** Whether the device was cleared since this tab has looked. Then nothing that the tab holds may be stored. */
export const isOfFormerTime = () => readText(CLEARED_KEY) !== readText(CLEARED_KEY, 'session');

function emptyTab() {
  for (const key of Object.keys(sessionStorage)) {
    if (isOfFormerUser(key)) sessionStorage.removeItem(key);
  }
  sessionStorage.setItem(CLEARED_KEY, readText(CLEARED_KEY) ?? '');
}

/**
 * Removes what is stored outside page storage, such as pictures, downloads and thoughts that wait in the
 * desktop application, and makes other windows load anew.
 */
export async function clearRest() {
  const clearing = [clearCaches(), clearDatabases(), getDesktopBridge()?.quickAddForget?.()];
  for (const { status, ...failure } of await Promise.allSettled(clearing)) {
    if (status === 'rejected') console.warn('Could not clear this device', failure);
  }
  quietStorage.setItem(CLEARED_KEY, createUuid());
  await new Promise((resolve) => setTimeout(resolve, FAREWELL_MS));
}

/** Time for other windows to load anew, so that none of them writes or restores a text of the former user. */
const FAREWELL_MS = 1000;

const isOurs = (name = '') => name.startsWith('tavrin-');

async function clearCaches() {
  // Pages without a secure origin have no caches.
  const names = (await window.caches?.keys()) ?? [];
  await Promise.all(names.filter(isOurs).map((name) => window.caches.delete(name)));
}

async function clearDatabases() {
  const databases = await indexedDB.databases();
  await Promise.all(databases.map(({ name }) => isOurs(name) && deleteDatabase(name)));
}

/** Settles also while another window still uses the database. The browser deletes it once that window lets go. */
const deleteDatabase = (name = '') =>
  new Promise((resolve) => {
    const request = indexedDB.deleteDatabase(name);
    request.onsuccess = resolve;
    request.onerror = resolve;
    request.onblocked = resolve;
  });
