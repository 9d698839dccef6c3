import { addTombstones } from '../../../storage/tombstones';

/** Whoever makes room may have none left to remember what is gone, and it is gone even so. */
export function rememberDeletion(...deletion: Parameters<typeof addTombstones>) {
  try {
    addTombstones(...deletion);
  } catch (error) {
    console.warn('No room to remember a deletion:', error);
  }
}
