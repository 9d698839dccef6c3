/** Leaves no room for another character. Refers to nothing else, so that it can be sent to a page. */
export function fillStorage() {
  for (let size = 2 ** 22; size >= 16; size /= 2) fill((count) => [`${size}-${count}`, size]);
  fill((count) => ['x', count]);

  function fill(next: (count: number) => [key: string, size: number]) {
    try {
      for (let count = 1; ; count++) {
        const [key, size] = next(count);
        localStorage.setItem(key, 'x'.repeat(size));
      }
    } catch {
      // The next one no longer fits.
    }
  }
}
