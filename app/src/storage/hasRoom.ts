const PROBE_KEY = 'tavrin-room';

/** Whether page storage can take so many characters more. */
export function hasRoom(length: number): boolean {
  try {
    localStorage.setItem(PROBE_KEY, ' '.repeat(length));
    return true;
  } catch {
    return false;
  } finally {
    localStorage.removeItem(PROBE_KEY);
  }
}
