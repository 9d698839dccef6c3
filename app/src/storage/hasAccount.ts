import { readText } from './storedText';

/** A device that never had one has nobody to merge with, and notes nothing for that. */
export const hasAccount = (): boolean => readText('nefo-sync-owner') !== null;
