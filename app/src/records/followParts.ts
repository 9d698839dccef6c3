import { findPairs } from './findPairs';

export type Parts = readonly string[];

/**
 * What became of each part of a text, and what is new before, between and behind them: with two parts, these are five
 * slots. What took the place of fewer or more parts stands in the slot of the first one.
 */
export type Follow = (before: Parts, after: Parts) => Parts[];

export const followWords: Follow = (before, after) => follow(before, after, isSameWord, replace);

export const followLines: Follow = (before, after) =>
  follow(before, after, Object.is, (gone, added) =>
    // It takes longer to tell that lines are similar.
    follow(gone, added, isSimilar, replace, 30),
  );

function follow(
  before: Parts,
  after: Parts,
  compare: (part: string, other: string) => boolean,
  followChanged: Follow,
  mostChanges?: number,
): Parts[] {
  const slots: Parts[] = [];
  let [from, otherFrom] = [0, 0];
  const end = [before.length, after.length] as const;
  for (const [place, other] of [...findPairs(before, after, compare, mostChanges), end]) {
    const changed = after.slice(otherFrom, other);
    if (from === place) slots.push(changed);
    else for (const slot of followChanged(before.slice(from, place), changed)) slots.push(slot);
    if (place < before.length) slots.push(after.slice(other, other + 1));
    [from, otherFrom] = [place + 1, other + 1];
  }
  return slots;
}

const replace: Follow = (gone, added) =>
  gone.length === added.length
    ? [[], ...added.flatMap((part) => [[part], []])]
    : [[], added, ...gone.slice(1).flatMap(() => [[], []]), []];

const isSameWord = (word: string, other: string) => word === other || word.trim() === other.trim();

/** Whether one line may be the other one, corrected: they have half of their words in common. */
function isSimilar(line: string, other: string): boolean {
  const words = listWords(line);
  const others = listWords(other);
  const common = [...words].filter((word) => others.has(word));
  return common.length > 0 && common.length * 2 >= Math.min(words.size, others.size);
}

const listWords = (line: string) => new Set(line.toLowerCase().match(WORD));

/** Not the box or number in front of an item. */
const WORD = /\p{sc=Han}|[^\P{L}\p{sc=Han}]{2,}/gu;
