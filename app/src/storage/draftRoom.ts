import { quietStorage } from './quietStorage';
import { readText } from './storedText';

/** Holds nothing but blanks, which make way for drafts when the storage is full. */
const ROOM_KEY = 'tavrin-draft-room';
export const ROOM_LENGTH = 2 ** 15;

/**
 * Reserves room for drafts. A window of the desktop application closes without a question, so a text that finds
 * no room then would be lost.
 */
export function reserveDraftRoom() {
  if (readText(ROOM_KEY)?.length === ROOM_LENGTH) return;
  try {
    localStorage.setItem(ROOM_KEY, ' '.repeat(ROOM_LENGTH));
  } catch {
    // The storage is full already. What is left of the room stays.
  }
}

/** Stores drafts under this key, if need be in the reserved room. */
export function writeDrafts(key: string, text: string) {
  try {
    quietStorage.setItem(key, text);
  } catch {
    const room = readText(ROOM_KEY) ?? '';
    localStorage.setItem(ROOM_KEY, room.slice(key.length + text.length));
    quietStorage.setItem(key, text);
  }
}
