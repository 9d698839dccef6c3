/**
 * Fills page storage to the last character, also the room that is reserved for drafts unless told
 * otherwise. Uses nothing outside it, as tests send it to pages.
 */
export function fillStorage(exceptDraftRoom?: unknown) {
  if (!exceptDraftRoom) localStorage.removeItem('tavrin-draft-room');
  for (let size = 2 ** 22; size >= 16; size /= 2) fill((count) => [`${size}-${count}`, size]);
  fill((count) => ['x', count]);

  function fill(next: (count: number) => [key: string, size: number]) {
    try {
      for (let count = 1; ; count++) {
        const [key, size] = next(count);
        localStorage.setItem(key, 'x'.repeat(size));
      }
    } catch {
      // No further text of this size fits.
    }
  }
}
