import { putText } from '../utils/putText';
import { readText } from './storedText';
import { isSyncedKey } from './syncKeys';
import { writeSyncedText } from './userChanges';

/** Page storage for the sync engine: its own notes are no business of the screens. */
export const syncStorage = {
  getItem: (key: string) => readText(key),
  setItem(key: string, text: string) {
    if (isSyncedKey(key)) writeSyncedText(key, text);
    else putText(localStorage, key, text);
  },
  removeItem: (key: string) => writeSyncedText(key, null),
  keys: () => Object.keys(localStorage),
};
