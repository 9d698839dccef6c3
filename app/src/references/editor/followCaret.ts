import { findPairs } from '../../records/findPairs';
import { followLines } from '../../records/followParts';

/**
 * Where a caret stands between the same words when its text has changed elsewhere. Who has typed something goes on right
 * behind it, and who has only opened the text goes on behind words that were added there.
 */
export function followCaret(before: string, after: string, caret: number, isTyped: boolean) {
  if (!isTyped && caret === before.length) return after.length;
  const lines = before.slice(0, caret).split('\n');
  const column = lines.at(-1)?.length ?? 0;
  const slots = followLines(before.split('\n'), after.split('\n'));
  const above = slots.slice(0, lines.length * 2 - 1).flat();
  const line = slots[lines.length * 2 - 1] ?? [];
  const start = above.map((text) => `${text}\n`).join('').length;
  // Without its line, it stands at the end of the one above.
  if (!line.length) return Math.max(0, start - 1);
  const [former = ''] = before.slice(caret - column).split('\n', 1);
  return start + followInLine(former, line.join('\n'), column, isTyped);
}

function followInLine(before: string, after: string, caret: number, isTyped: boolean): number {
  const [rest = ''] = before.slice(caret).match(/^[^\s\p{sc=Han}]*/u) ?? [];
  const next = splitWords(before.slice(0, caret) + rest).length;
  const words = splitWords(after);
  const pairs = findPairs(splitWords(before), words);
  const own = isTyped || rest ? pairs.find(([place]) => place === next - 1) : undefined;
  const end = own ? own[1] + 1 : pairs.find(([place]) => place >= next)?.[1];
  return Math.max(0, words.slice(0, end).join('').length - rest.length);
}

const splitWords = (text: string) => text.match(/[\s\p{sc=Han}]|[^\s\p{sc=Han}]+/gu) ?? [];
