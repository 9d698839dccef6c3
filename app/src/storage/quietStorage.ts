import { putText } from '../utils/putText';
import { readText } from './storedText';

/** For notes that windows leave for each other: no screen shows them, so no window is told. */
export const quietStorage = {
  getItem: (key: string) => readText(key),
  setItem: (key: string, text: string) => putText(localStorage, key, text),
  removeItem: (key: string) => localStorage.removeItem(key),
};

export type QuietStorage = typeof quietStorage;

/**
 * Holds a random name and the stamp of the latest change that the database of `unwrittenChanges` knows. After an import
 * or a clearing, it has another name, under which nothing older is put back.
 */
export const WRITTEN_KEY = 'tavrin-written';
