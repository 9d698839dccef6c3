import { putText } from '../utils/putText';
import { hasRoom } from './hasRoom';
import { readText } from './storedText';
import { isSyncedKey } from './syncKeys';
import { writeSyncedText } from './userChanges';

/** Page storage for the sync engine. Screens hear of the synced texts that it stores, but not of its own notes. */
export const syncStorage = {
  getItem: (key: string) => readText(key),
  setItem(key: string, text: string) {
    if (isSyncedKey(key)) writeSyncedText(key, text);
    else putText(localStorage, key, text);
  },
  removeItem: (key: string) => writeSyncedText(key, null),
  keys: () => Object.keys(localStorage),
  hasRoom,
};
