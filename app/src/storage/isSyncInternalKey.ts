import { isLegacyXpKey } from '../records/experience';

/**
 * The sync engine's own state and retired keys: no backup holds them, and an import drops them. Which
 * version of the account's data is here goes along with the data.
 */
export function isSyncInternalKey(key: string | null | undefined): boolean {
  return (
    !key ||
    INTERNAL_KEYS.includes(key) ||
    isLegacyXpKey(key) ||
    key.startsWith('nefo-sync-state:') ||
    key.startsWith('nefo-vault-')
  );
}

const INTERNAL_KEYS = [
  'nefo-sync-owner',
  'nefo-sync-paused',
  'nefo-sync-local-cleared-at',
  'nefo-sync-sent',
  'nefo-sync-failed-since',
  'nefo-last-sync',
  'nefo-import-overwrite-cloud',
];
