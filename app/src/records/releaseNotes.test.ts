/*
 * Checks how release notes are chosen and formatted: by version from a list of releases, or from
 * what was published with the version itself, in Chinese and English.
 */
import { expect, test } from 'vitest';
import {
  createUserVersionNotes,
  formatReleaseHighlights,
  getReleaseHighlights,
  getReleaseTitle,
  type ReleaseNoteItem,
  type ReleaseNotesEntry,
} from './releaseNotes';

/**
 * The blank item is skipped before the highlights are limited to three, so the fourth item still
 * appears and the fifth doesn't. An unknown type gets no label.
 */
const ITEMS: ReleaseNoteItem[] = [
  { type: 'feature', module: 'Board', platform: 'mac', text: 'Drops files.' },
  { text: ' ' },
  { type: 'fix', text: 'Keeps tabs.' },
  { type: 'other' as 'fix', text: 'Thanks.' },
  { text: 'Too much.' },
];
const release = (version: string, title: string): ReleaseNotesEntry => ({
  date: '2026-09-18',
  version,
  title: { 'zh-CN': title && '新的', en: title },
  notes: { 'zh-CN': { highlights: ITEMS, formal: [] }, en: { highlights: ITEMS, formal: [] } },
});
/**
 * The entry without a number must not be found when no version is given.
 */
const RELEASES = [release('', 'Unnumbered'), release('v1.9.4', 'New'), release('1.9.3', '')];

test('the notes of a published version hold its title and first highlights in both languages', () => {
  const { notes, highlights, title } = createUserVersionNotes('1.9.4', RELEASES);
  expect(notes).toEqual({
    zh: '新的\n\n• [新功能] [Board] [Mac] Drops files.\n• [修复] Keeps tabs.\n• Thanks.',
    en: 'New\n\n• [New] [Board] [Mac] Drops files.\n• [Fixed] Keeps tabs.\n• Thanks.',
  });
  expect(highlights.en).toEqual([ITEMS[0], ITEMS[2], ITEMS[3]]);
  expect(title).toEqual({ 'zh-CN': '新的', en: 'New' });
});

// A leading "v" makes no difference, but "1.9" must not match 1.9.4 by its beginning.
test.each([
  ['a version with a leading letter, and without a title', 'v1.9.3', /^• \[New\]/],
  ['a version that is not listed', '1.9', /^$/],
  ['no version at all', '', /^$/],
])('%s', (_case, version, text) => {
  expect(createUserVersionNotes(version, RELEASES).notes.en).toMatch(text);
});

test('notes that were published with a version count before the list, even if they are empty', () => {
  const info = { version: '1.9.4', title: { en: 'Published' }, highlights: { en: [] } };
  expect(getReleaseHighlights(info, 'en-GB', RELEASES)).toEqual([]);
  expect(getReleaseTitle(info, 'en-GB', RELEASES)).toBe('Published');
  // Only English was published here, so the Chinese title comes from the list.
  expect(formatReleaseHighlights(info, 'zh-TW', RELEASES)).toMatch(/^新的/);
});
