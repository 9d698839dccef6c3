import { addTombstones, getIds, stampDeletion } from './tombstones';

/**
 * For a list that is stored without its records already: on a full storage, that makes the room for the
 * note. Where there is none even so, they are gone all the same.
 */
export function rememberDeletion(storageKey: string, records: unknown) {
  const deleted = Array.isArray(records) ? records.map(Object) : [];
  try {
    addTombstones(storageKey, getIds(deleted), stampDeletion(deleted));
  } catch (error) {
    console.warn('No room to remember a deletion:', error);
  }
}
