import { readText } from './storedText';

/**
 * Whether this device's records may have to be merged with another device's. Without an account, they need no
 * notes for that. An import removes the owner until the next sync, but not the choice whether to stay signed in,
 * which each sign-in stores.
 */
export const hasAccount = (): boolean =>
  ['nefo-sync-owner', 'nefo-remember-me'].some((key) => readText(key) !== null);
