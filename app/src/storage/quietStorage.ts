import { putText } from '../utils/putText';
import { readText } from './storedText';

/** For notes that windows leave for each other: no screen shows them, so no window is told. */
export const quietStorage = {
  getItem: (key: string) => readText(key),
  setItem: (key: string, text: string) => putText(localStorage, key, text),
  removeItem: (key: string) => localStorage.removeItem(key),
};

export type QuietStorage = typeof quietStorage;
