/*
 * Checks the steps between the units, and that sizes beyond GB stay in GB.
 */
import { expect, test } from 'vitest';
import { formatBytes } from './formatBytes';
import { getByteLength } from './getByteLength';

test.each([
  [0, '0 B'],
  [1023, '1023 B'],
  [1536, '1.5 KB'],
  [1024 ** 2, '1 MB'],
  [5 * 1024 ** 4, '5120 GB'],
])('%s bytes read %s', (bytes, text) => expect(formatBytes(bytes)).toBe(text));

test('a text takes as many bytes as its encoding', () => {
  // Characters of one, two, three and four bytes, 10 in all. The last is a surrogate pair, counted
  // in two halves.
  const text = 'aé茶🍵';
  expect(getByteLength(text)).toBe(new TextEncoder().encode(text).length);
});
