import { type Follow, followLines, followWords, type Parts } from './followParts';

/**
 * What an open editor stores if its text was changed elsewhere since it opened, by another window or a
 * sync: both changes. What one of them left alone follows the other one, line by line, and in a line that both have
 * changed, word by word. Where both have changed a word, both versions stay, one behind the other. The sync itself
 * never joins texts: of each field, it takes the version that was changed last.
 */
export function mergeTexts(before: string, stored: string, typed: string): string {
  if (stored === before || stored === typed) return typed;
  if (typed === before) return stored;
  const lines = [before, stored, typed].map((text) => text.split('\n')) as Parts[] as Versions;
  return mergeParts(lines, followLines, (...changed) =>
    changed.every(({ length }) => length === 1) ? [mergeLine(changed.map(String))] : undefined,
  ).join('\n');
}

type Versions = [before: Parts, stored: Parts, typed: Parts];

/** `join` is asked where both have changed something. Without its answer, both versions stay. */
function mergeParts(
  [before, stored, typed]: Versions,
  follow: Follow,
  join?: (...changed: Versions) => Parts | undefined,
): Parts {
  const ours = follow(before, typed);
  return follow(before, stored).flatMap((their, slot) => {
    const our = ours[slot] ?? [];
    const former = getFormer(before, slot);
    if (isSame(our, former)) return their;
    if (isSame(their, former) || beginsWith(our, their)) return our;
    if (beginsWith(their, our)) return their;
    return join?.(former, their, our) ?? [...their, ...our];
  });
}

const getFormer = (before: Parts, slot: number) =>
  slot % 2 ? before.slice((slot - 1) / 2, (slot + 1) / 2) : [];
const beginsWith = (parts: Parts, start: Parts) =>
  start.every((part, place) => part === parts[place]);
const isSame = (parts: Parts, others: Parts) =>
  parts.length === others.length && beginsWith(parts, others);

function mergeLine(lines: Parts): string {
  // Each word has the blanks in front of it, and so has the first one, as others may come before it.
  const words = lines.map((line) => ` ${line}`.match(WORD) ?? []) as Parts[] as Versions;
  const [before, stored, typed] = words;
  // Whoever writes a new sentence over the old one hardly means the few words that both happen to hold.
  const areNew = isNew(before, stored) && isNew(before, typed) && isNew(stored, typed);
  if (areNew && before.length > 2) return `${lines[1]} ${lines[2]}`;
  const merged = mergeParts(words, followWords, (...changed) =>
    mergeChinese(changed.map((part) => part.join(''))),
  );
  const spaced = merged.map((word, place) => {
    // Behind the last word, somebody may have typed a blank for the next one.
    if (!word.trim() && place < merged.length - 1) return '';
    const isSpaced = /^\s/.test(word) || MARK.test(word) || MARK.test(merged[place - 1] ?? '.');
    return isSpaced ? word : ` ${word}`;
  });
  return spaced.join('').replace(/^ /, '');
}

/** Whether a line was written anew: some of its words are gone, and more than half of what stands there now is new. */
function isNew(before: Parts, after: Parts): boolean {
  const kept = followWords(before, after).filter(
    (part, slot) => slot % 2 && isSame(part, getFormer(before, slot)),
  );
  return kept.length < before.length && kept.length < after.length / 2;
}

/**
 * Merges a Chinese text, which has no blanks, by its characters. Where the changes of both are too near each other to tell
 * the words apart, both versions stay: of 三斤苹果, one window may make 五斤苹果 and the other 三斤香蕉, but nobody has
 * written 五斤香蕉.
 */
function mergeChinese(texts: Parts): Parts | undefined {
  if (!/\p{sc=Han}/u.test(texts[0] ?? '')) return;
  const [before = [], ...versions] = texts.map((text) => text.match(CHARACTER) ?? []);
  const [stored = [], typed = []] = versions.map((version) => followWords(before, version));
  const changes = stored.map((their, slot) => {
    const former = getFormer(before, slot);
    return Number(!isSame(their, former)) + 2 * Number(!isSame(typed[slot] ?? [], former));
  });
  const isNear = [...changes.join('').matchAll(/[1-3](?:0{0,3}[1-3])*/g)].some(
    ({ 0: slots, index }) =>
      (slots.length > 1 || index % 2) && /[13]/.test(slots) && /[23]/.test(slots),
  );
  if (isNear) return;
  const merged = changes.map((by, slot) => {
    const [their = '', our = ''] = [stored, typed].map((slots) => slots[slot]?.join(''));
    return by === 3 ? joinChinese(their, our) : by === 2 ? our : their;
  });
  return [merged.join('')];
}

function joinChinese(stored: string, typed: string): string {
  if (stored.startsWith(typed)) return stored;
  if (typed.startsWith(stored)) return typed;
  return `${stored}${MARK.test(typed.charAt(0)) ? '' : ' '}${typed}`;
}

const CHARACTER = /\p{sc=Han}|\P{sc=Han}+/gu;

/**
 * A Chinese mark such as `，` counts as a word, as it has no blank behind it, and so do the marks at the end of a word,
 * which are often typed later.
 */
const WORD = /\s*(?:[、-〟！-～]|[^\s、-〟！-～]+(?<![.,:;!?])|[.,:;!?]+)|\s+$/gu;
const MARK = /^\s*[.,:;!?、-〟！-～]+$/;
