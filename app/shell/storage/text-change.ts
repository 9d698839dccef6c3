/**
 * The difference between two texts: the first `start` and the last `end` characters are the same,
 * and the new text has `text` between them.
 */
export type TextChange = { start: number; end: number; text: string };

/**
 * Finds the difference between two texts. Like `applyChange`, this also runs in pages, so it refers
 * to nothing outside of itself.
 */
export function findChange(before: string, after: string): TextChange {
  if (before === after) return { start: before.length, end: 0, text: '' };
  const shorter = Math.min(before.length, after.length);
  const start = countSame(shorter, (from, to) => before.slice(from, to) === after.slice(from, to));
  const end = countSame(
    shorter - start,
    (from, to) =>
      before.slice(before.length - to, before.length - from) ===
      after.slice(after.length - to, after.length - from),
  );
  const first = start - Number(/[\uD800-\uDBFF]/.test(after.charAt(start - 1)));
  const last = end - Number(/[\uDC00-\uDFFF]/.test(after.charAt(after.length - end)));
  return { start: first, end: last, text: after.slice(first, after.length - last) };

  /**
   * Counts equal characters by comparing whole pieces, each half as long as the one before:
   * browsers compare long texts fast.
   */
  function countSame(longest: number, isSame: (from: number, to: number) => boolean): number {
    let same = 0;
    for (let limit = longest; same < limit; ) {
      const middle = Math.ceil((same + limit) / 2);
      if (isSame(same, middle)) same = middle;
      else limit = middle - 1;
    }
    return same;
  }
}

export const applyChange = (before: string, { start, end, text }: TextChange): string =>
  before.slice(0, start) + text + before.slice(before.length - end);
