/*
 * Checks against real page storage what a snapshot parses, skips or keeps as text.
 */
import { expect, test } from 'vitest';
import { snapshotStorage } from './snapshotStorage';

test('lists and records are read, other values stay as they were stored', () => {
  // The last text opens like a record but can't be parsed, so it must come back unchanged.
  const stored = { 'nefo-a': '[1]', 'nefo-b': '{"c":2}', 'nefo-d': 'true', 'nefo-e': '{damaged' };
  for (const [key, text] of Object.entries({ ...stored, other: '[]' })) {
    localStorage.setItem(key, text);
  }
  expect(snapshotStorage(localStorage, (key) => key.startsWith('nefo-'))).toEqual({
    ...stored,
    'nefo-a': [1],
    'nefo-b': { c: 2 },
  });
});
