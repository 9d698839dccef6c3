/*
 * Checks that the blocks, put together, give exactly the new file, and that no more bytes than
 * necessary are marked as new. The last value of each case is that number of bytes.
 */
import { expect, test } from 'vitest';
import { findBlocks } from './findBlocks';

const OLD = Array.from({ length: 5000 }, (_, line) => `const part${line} = ${line * 7};\n`).join(
  '',
);
/**
 * 50,000 is no multiple of the 256-byte blocks. With swapped parts, the first known block starts
 * at 50,176, so the match has to grow back by 176 bytes to leave nothing new.
 */
const [HEAD, TAIL] = [OLD.slice(0, 50_000), OLD.slice(50_000)];

test.each<[string, string, string, number]>([
  ['the same', OLD, OLD, 0],
  ['a new word in the middle', OLD, `${HEAD}new${TAIL}`, 3],
  ['swapped parts', OLD, TAIL + HEAD, 0],
  ['a new beginning and a new end', OLD, `new${OLD}new`, 6],
  ['half of it twice', OLD, HEAD + HEAD, 0],
  ['nothing', OLD, '', 0],
  ['a text in an empty file', '', 'new', 3],
  ['nothing alike', OLD, 'z'.repeat(1000), 1000],
])('for %s only new bytes are sent', (_what, old, next, sent) => {
  const sources = { old: Buffer.from(old), new: Buffer.from(next) };
  const blocks = findBlocks(sources.old, sources.new);
  const pieces = blocks.map(({ source, offset, length }) =>
    sources[source].subarray(offset, offset + length),
  );
  expect(Buffer.concat(pieces).toString()).toBe(next);
  const news = blocks.filter(({ source }) => source === 'new');
  expect(news.reduce((sum, { length }) => sum + length, 0)).toBe(sent);
});
