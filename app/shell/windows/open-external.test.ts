/*
 * Runs addresses through openExternalSafely with an opener that only records, so each row checks
 * the answer and that an allowed address is passed on unchanged, a forbidden one not at all.
 */
import { expect, test } from 'vitest';
import { openExternalSafely } from './open-external';

test.each([
  ['https://example.org/a', true],
  ['HTTP://example.org', true],
  ['obsidian://open?vault=Notes', true],
  ['vscode://file/notes.md', true],
  ['mailto:somebody@example.org', false],
  ['file:///etc/hostname', false],
  ['javascript:alert(1)', false],
  ['no address', false],
])('%s may leave: %s', (address, isAllowed) => {
  const opened: string[] = [];
  expect(openExternalSafely(address, (url) => opened.push(url))).toBe(isAllowed);
  expect(opened).toEqual(isAllowed ? [address] : []);
});
