import { isLackOfRoom, putText } from '../utils/putText';

const PROBE_KEY = 'tavrin-room';

/** Whether page storage can take so many characters more. */
export function hasRoom(length: number): boolean {
  try {
    putText(localStorage, PROBE_KEY, ' '.repeat(length));
    localStorage.removeItem(PROBE_KEY);
    return true;
  } catch (error) {
    return !isLackOfRoom(error);
  }
}
