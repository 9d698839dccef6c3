import { addTombstones, getIds, stampDeletion } from './tombstones';

/**
 * Notes that these records were deleted. The list must be stored without them already, which makes room for
 * the note on a full storage. If there is none even so, the records are gone all the same.
 */
export function rememberDeletion(storageKey: string, records: unknown) {
  const deleted = Array.isArray(records) ? records.map(Object) : [];
  try {
    addTombstones(storageKey, getIds(deleted), stampDeletion(deleted));
  } catch (error) {
    console.warn('No room to remember a deletion:', error);
  }
}
