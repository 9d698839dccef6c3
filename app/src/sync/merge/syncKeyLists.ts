import { findKeysMergedAs, SYNCED_KEYS, SYNCED_STORAGE_KEYS } from '../../storage/syncKeys';

/** Lists, merged record by record, or as a whole where they hold bare texts. */
export const ITEM_MERGED_SYNC_KEYS = findKeysMergedAs(
  'records',
  'fields',
  'cards',
  'choice',
  'union',
);

/** Lists of texts, merged as a set. */
export const UNION_MERGED_SYNC_KEYS = findKeysMergedAs('union', 'choiceOrUnion');

/** Values with a rule of their own. */
export const CUSTOM_MERGED_SYNC_KEYS = findKeysMergedAs('settings', 'tabs', 'deletions');

export const SCALAR_SYNC_KEYS = findKeysMergedAs('setting');

/** The content whose changes a pull counts for the user. */
export const COUNTED_SYNC_KEYS = SYNCED_STORAGE_KEYS.filter((key) => SYNCED_KEYS[key].countedAs);
