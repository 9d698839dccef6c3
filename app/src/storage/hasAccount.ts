import { readText } from './storedText';

/**
 * A device that never had an account has nobody to merge with, and notes nothing for that. After an import, the
 * owner of the data is known only from the next sync on.
 */
export const hasAccount = (): boolean =>
  ['nefo-sync-owner', 'nefo-sync-paused'].some((key) => readText(key) !== null);
