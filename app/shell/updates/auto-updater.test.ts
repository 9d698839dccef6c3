/*
 * Checks how loosely shaped update information becomes text for users and a small record for the
 * log, above all when values are missing, blank or of the wrong type.
 */
import { expect, test } from 'vitest';
import {
  createAutoUpdateLogMeta,
  extractReleaseNotesText,
  formatAutoUpdateVersion,
} from './auto-updater';

test.each([
  ['1.8.6', 'v1.8.6'],
  [' v1.8.6 ', 'v1.8.6'],
  [' ', 'the latest version'],
  [undefined, 'the latest version'],
])('version %j is called %s', (version, name) => {
  expect(formatAutoUpdateVersion(version)).toBe(name);
});

// Entries of a list that give no text, here the blank one, 5 and null, must not leave empty
// paragraphs between the others.
test.each([
  [' Fixes and polish ', 'Fixes and polish'],
  [[{ note: 'First' }, ' ', 5, null, 'Second'], 'First\n\nSecond'],
  [{ note: 'Alone' }, 'Alone'],
  [undefined, ''],
])('of the notes %j users read %j', (notes, text) => {
  expect(extractReleaseNotesText(notes)).toBe(text);
});

test.each([
  [undefined, { version: null, files: 0, path: null }],
  [
    { version: '1', files: [{ url: 'a.zip' }] },
    { version: '1', files: 1, path: 'a.zip' },
  ],
  [{ files: [{ path: 'b.zip' }] }, { version: null, files: 1, path: 'b.zip' }],
])('the log says of %j', (info, meta) => {
  expect(createAutoUpdateLogMeta(info)).toEqual(meta);
});
