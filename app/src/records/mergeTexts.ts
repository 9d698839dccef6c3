/**
 * Merges both changes of a text that was edited in two places at once. If they changed the same words,
 * the words of both are kept, one after the other.
 */
export function mergeTexts(before: string, stored: string, typed: string): string {
  if (stored === before || stored === typed) return typed;
  const words = splitWords(before);
  const theirs = findChange(words, splitWords(stored));
  const ours = findChange(words, splitWords(typed));
  const join = (start: number, end?: number) => words.slice(start, end).join('');

  const [first, last] = theirs.start < ours.start ? [theirs, ours] : [ours, theirs];
  if (first.end < last.start) {
    const between = join(first.end, last.start);
    return join(0, first.start) + first.text + between + last.text + join(last.end);
  }
  const end = Math.max(theirs.end, ours.end);
  const [one, other] = [theirs, ours].map(
    (change) => join(first.start, change.start) + change.text + join(change.end, end),
  );
  return `${join(0, first.start)}${one?.trimEnd()} ${other?.trimStart()}${join(end)}`;
}

/** Each Chinese character counts as a word, since there are no spaces between words. */
const splitWords = (text: string) => text.match(/\s+|\p{sc=Han}|[^\s\p{sc=Han}]+/gu) ?? [];

/** The one range of words in which the texts differ. */
function findChange(before: readonly string[], after: readonly string[]) {
  const shorter = Math.min(before.length, after.length);
  let start = 0;
  while (start < shorter && before[start] === after[start]) start++;
  let rest = 0;
  while (rest < shorter - start && before.at(-1 - rest) === after.at(-1 - rest)) rest++;
  const text = after.slice(start, after.length - rest).join('');
  return { start, end: before.length - rest, text };
}
