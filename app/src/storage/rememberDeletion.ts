import { addTombstones } from './tombstones';

/**
 * For a list that is stored without its records already: on a full storage, that makes the room for the
 * note. Where there is none even so, they are gone all the same.
 */
export function rememberDeletion(...deletion: Parameters<typeof addTombstones>) {
  try {
    addTombstones(...deletion);
  } catch (error) {
    console.warn('No room to remember a deletion:', error);
  }
}
