/*
 * Feeds raw bytes to `readTextFile` as files, to pin down which encoding it settles on.
 */
import { expect, test } from 'vitest';
import { readTextFile } from './readTextFile';

const utf8 = [...new TextEncoder().encode('给房东打电话')];

// 镕 ends in the ASCII byte 0x46, so it counts as a single: two pairs against one still mean
// Chinese.
test.each([
  ['UTF-8', utf8, '给房东打电话'],
  ['damaged UTF-8', utf8.slice(0, -1), '给房东打电\uFFFD'],
  ['Chinese', [0xb8, 0xf8, 0xb7, 0xbf, 0xe9, 0x46, 0x20, 0x34, 0x32], '给房镕 42'],
  ['Western European', [0x4d, 0xfc, 0x6c, 0x6c, 0x65, 0x72], 'Müller'],
])('a text file is read in %s', async (_encoding, bytes, text) => {
  const file = new File([new Uint8Array(bytes)], 'notes.txt');
  expect(await readTextFile(file)).toBe(text);
});
