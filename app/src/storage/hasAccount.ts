import { readText } from './storedText';

/**
 * Whether this device's records may have to be merged with another device's. Without an account, they need no
 * notes for that. An import removes the owner until the next sync, but sets `nefo-sync-paused`.
 */
export const hasAccount = (): boolean =>
  ['nefo-sync-owner', 'nefo-sync-paused'].some((key) => readText(key) !== null);
