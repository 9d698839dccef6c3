/**
 * What an open editor stores if its text was changed elsewhere since it opened, by another window or a
 * sync: both changes. Where they meet, the words of both stay, one behind the other. The sync itself
 * never joins texts: of each field, it takes the version that was changed last.
 */
export function mergeTexts(before: string, stored: string, typed: string): string {
  if (stored === before || stored === typed) return typed;
  if (typed === before) return stored;
  const words = splitWords(before);
  const theirs = findWords(words, splitWords(stored));
  const ours = findWords(words, splitWords(typed));

  let merged = '';
  let [from, theirFrom, ourFrom] = [0, 0, 0];
  // The words that have a place in all three texts divide them into pieces that are merged one by one.
  for (let place = 0; place <= words.length; place++) {
    const [their, our] = [theirs.places[place], ours.places[place]];
    if (their === undefined || our === undefined) continue;
    // Too little to keep two changes apart: of 三斤苹果, one window may make 五斤苹果 and the other 三斤香蕉.
    const isCharacter = CHINESE_CHARACTER.test(words[place] ?? '');
    const isBehindChange = from < place || theirFrom < their || ourFrom < our;
    const isBeforeChange =
      theirs.places[place + 1] !== their + 1 || ours.places[place + 1] !== our + 1;
    if (isCharacter && isBehindChange && isBeforeChange) continue;
    const piece = pickChanged(
      words.slice(from, place).join(''),
      theirs.words.slice(theirFrom, their).join(''),
      ours.words.slice(ourFrom, our).join(''),
    );
    merged +=
      piece ??
      joinVersions(
        theirs.words.slice(theirFrom, findBorder(theirs.words, their, 1)).join(''),
        ours.words.slice(findBorder(ours.words, ourFrom, -1), our).join(''),
        merged ? '' : getBlanks(ours.words[our] ?? ''),
      );
    merged += mergeWord(merged, words[place], theirs.words[their], ours.words[our]);
    [from, theirFrom, ourFrom] = [place + 1, their + 1, our + 1];
  }
  return merged;
}

function mergeWord(merged: string, before = '', stored = '', typed = ''): string {
  const blanks = pickBlanks(merged, getBlanks(before), getBlanks(stored), getBlanks(typed));
  const versions = [stored.trim(), typed.trim()] as const;
  return blanks + (pickChanged(before.trim(), ...versions) ?? joinVersions(...versions));
}

/** The word may stand on another line there, or have been the first, without a blank in front of it. */
function pickBlanks(merged: string, before: string, stored: string, typed: string): string {
  const [blanks, others] = stored === before ? [typed, stored] : [stored, typed];
  return merged && !blanks ? others : blanks;
}

const getBlanks = (word: string) => word.slice(0, word.length - word.trimStart().length);

/** Answers nothing if both have changed the piece, and neither contains what the other wrote. */
function pickChanged(before: string, stored: string, typed: string): string | undefined {
  if (typed === before) return stored;
  if (stored === before || beginsWith(typed, stored)) return typed;
  if (beginsWith(stored, typed)) return stored;
}

/** `next` are the blanks behind the text's beginning, which tell whether both have written lines there. */
function joinVersions(stored: string, typed: string, next = ''): string {
  const blank = (stored + next).includes('\n') ? '\n' : ' ';
  const between = getBlanks(typed) || (MARK.test(typed) ? '' : blank);
  return stored.trimEnd() + between + typed.trimStart();
}

/**
 * Where a version has to begin or end so that no Chinese word is cut: a single character may be half a word, as 室 in
 * 会议室, which is cut into 会议 and 室.
 */
function findBorder(words: readonly string[], border: number, step: 1 | -1): number {
  const isCharacter = (place: number) => CHINESE_CHARACTER.test(words[place] ?? '');
  const isInWord = (place: number) =>
    /\p{sc=Han}$/u.test(words[place - 1] ?? '') &&
    /^\p{sc=Han}/u.test(words[place] ?? '') &&
    (isCharacter(place - 1) || isCharacter(place));
  if (!isCharacter(step > 0 ? border - 1 : border)) return border;
  let found = border;
  while (isInWord(found)) found += step;
  return found;
}

/** Whether a text goes on behind the whole words of another one. */
function beginsWith(text: string, start: string): boolean {
  return (
    text.startsWith(start) && splitWords(text).slice(0, splitWords(start).length).join('') === start
  );
}

const MARK = /^[.,:;!?、-〟！-～]/;
const CHINESE_CHARACTER = /^\s*\p{sc=Han}$/u;

/**
 * Cuts a text into words, each with the blanks in front of it. A Chinese mark such as `，` counts as a word, as it has no
 * blank behind it, and so do the marks at the end of a word, which are often typed later.
 */
function splitWords(text: string): readonly string[] {
  const parts = text.match(WORD) ?? [];
  if (!CHINESE.test(text)) return parts;
  // The first one takes a browser some 20 ms, which would hold up the start of the application.
  const chinese = new Intl.Segmenter('zh', { granularity: 'word' });
  return parts.flatMap((word) => {
    if (!CHINESE.test(word)) return word;
    const words = Array.from(chinese.segment(word.trimStart()), ({ segment }) => segment);
    words[0] = getBlanks(word) + words[0];
    return words;
  });
}

/**
 * At most 50 Chinese characters are cut into words at once: each segment holds a copy of all that was cut, so a long
 * text would fill the memory.
 */
const WORD =
  /\s*(?:\p{sc=Han}{2,50}|[\p{sc=Han}、-〟！-～]|[^\s\p{sc=Han}、-〟！-～]+(?<![.,:;!?])|[.,:;!?]+)|\s+$/gu;
const CHINESE = /\p{sc=Han}{2}/u;

/** More comparisons than this would hold up a press. */
const MOST_PAIRS = 1_000_000;

/**
 * Where each word of the former text stands in the other one, as far as it does, or else the single word that took its
 * place. The end is a place, too.
 */
function findWords(before: readonly string[], words: readonly string[]) {
  const isSame = (place: number, other: number) => before[place]?.trim() === words[other]?.trim();
  const places: (number | undefined)[] = Array(before.length);
  places.push(words.length);
  let start = 0;
  let [end, otherEnd] = [before.length, words.length];
  for (; start < Math.min(end, otherEnd) && isSame(start, start); start++) places[start] = start;
  while (end > start && otherEnd > start && isSame(end - 1, otherEnd - 1))
    places[--end] = --otherEnd;

  const [rows, columns] = [end - start, otherEnd - start];
  if (rows * columns > MOST_PAIRS) return { words, places };
  // How many words both have in common from a pair of places on.
  const common = Array.from({ length: rows + 1 }, () => new Uint32Array(columns + 1));
  const countAt = (row: number, column: number) => common[row]?.[column] ?? 0;
  for (let row = rows - 1; row >= 0; row--) {
    for (let column = columns - 1; column >= 0; column--) {
      (common[row] as Uint32Array)[column] = isSame(start + row, start + column)
        ? countAt(row + 1, column + 1) + 1
        : Math.max(countAt(row + 1, column), countAt(row, column + 1));
    }
  }
  for (let [row, column] = [0, 0]; row < rows && column < columns; ) {
    if (isSame(start + row, start + column)) places[start + row++] = start + column++;
    else if (countAt(row + 1, column) >= countAt(row, column + 1)) row++;
    else column++;
  }
  for (let place = start; place < end; place++) {
    const previous = place ? places[place - 1] : -1;
    const next = places[place + 1];
    // Chinese words that touch are hardly ever corrected alone: 周五下午 would become a time that nobody wrote.
    const around = before.slice(Math.max(place - 1, 0), place + 2).join('');
    if (previous !== undefined && next === previous + 2 && !/\p{sc=Han}/u.test(around))
      places[place] ??= previous + 1;
  }
  return { words, places };
}
