import { getDesktopBridge } from '../bridge/pageHost';
import { createUuid } from '../utils/createUuid';
import { quietStorage } from './quietStorage';
import { readText } from './storedText';

/** Changes whenever the device is cleared, also for tabs that slept or were closed meanwhile. */
const CLEARED_KEY = 'tavrin-cleared';

/**
 * All that stays when the device passes to another account: nothing here tells who used it before. Every
 * other key goes, also one that is yet to come.
 */
const KEPT_KEYS = [
  'nefo-language',
  'nefo-darkmode-v3',
  'nefo-shortcuts-v4',
  // Who uses it now.
  'nefo-sync-owner',
  'nefo-remember-me',
  'tavrin-session',
  // What pages and the desktop application know of the storage itself.
  CLEARED_KEY,
  'tavrin-storage-mark',
];

export const isOfFormerUser = (key: string) => !KEPT_KEYS.includes(key);

/**
 * What a tab keeps from before the device was cleared, such as half a sentence, is somebody else's. To be
 * called before any screen reads its drafts.
 */
export function forgetFormerUser() {
  const isOutdated = () => readText(CLEARED_KEY) !== readText(CLEARED_KEY, 'session');
  if (isOutdated()) emptyTab();
  // The screens hold texts of their own. A page that the browser kept for the way back has heard nothing.
  const look = () => isOutdated() && location.reload();
  window.addEventListener('storage', ({ key }) => key === CLEARED_KEY && look());
  window.addEventListener('pageshow', ({ persisted }) => persisted && look());
}

function emptyTab() {
  for (const key of Object.keys(sessionStorage)) {
    if (isOfFormerUser(key)) sessionStorage.removeItem(key);
  }
  sessionStorage.setItem(CLEARED_KEY, readText(CLEARED_KEY) ?? '');
}

/**
 * Removes whatever had no room in page storage, such as pictures, downloads and thoughts that wait for the
 * desktop application, and lets other windows start anew.
 */
export async function clearRest() {
  const clearing = [clearCaches(), clearDatabases(), getDesktopBridge()?.quickAddForget?.()];
  for (const { status, ...failure } of await Promise.allSettled(clearing)) {
    if (status === 'rejected') console.warn('Could not clear this device', failure);
  }
  quietStorage.setItem(CLEARED_KEY, createUuid());
  await new Promise((resolve) => setTimeout(resolve, FAREWELL_MS));
}

/** By then, no other window writes any more, or puts back what two have written at once. */
const FAREWELL_MS = 1000;

const isOurs = (name = '') => name.startsWith('tavrin-');

async function clearCaches() {
  // Pages without a secure origin have none.
  const names = (await window.caches?.keys()) ?? [];
  await Promise.all(names.filter(isOurs).map((name) => window.caches.delete(name)));
}

async function clearDatabases() {
  const databases = await indexedDB.databases();
  await Promise.all(databases.map(({ name }) => isOurs(name) && deleteDatabase(name)));
}

/** Settles as well where another window does not let go of it: then it goes as soon as that one does. */
const deleteDatabase = (name = '') =>
  new Promise((resolve) => {
    const request = indexedDB.deleteDatabase(name);
    request.onsuccess = resolve;
    request.onerror = resolve;
    request.onblocked = resolve;
  });
