/*
 * Checks the release notes as data, so a mistake in an entry fails here and not on the page. One
 * test looks at the list as a whole, and the other runs once per release and compares its Chinese
 * and English notes.
 */
import { expect, test } from 'vitest';
import { version } from '../../../package.json';
import type { ReleaseNoteItem } from '../records/releaseNotes';
import { RELEASE_NOTES } from './releaseNotes';

test('this version has notes, and no two releases share a date and version', () => {
  const releases = RELEASE_NOTES.map((release) => `${release.date} ${release.version}`);
  expect(RELEASE_NOTES.map((release) => release.version)).toContain(`v${version}`);
  expect(new Set(releases).size).toBe(releases.length);
});

test.each(RELEASE_NOTES.map((release) => [release.version || release.date, release] as const))(
  'the notes of %s have the same structure in both languages',
  (_name, { title, notes }) => {
    const { 'zh-CN': chinese, en: english } = notes;
    expect([title['zh-CN'], title.en].every((text) => text.trim())).toBe(true);
    for (const list of ['highlights', 'improvements', 'formal'] as const) {
      // The order of the items counts too. A list that is absent equals an empty one.
      expect(outlineOf(chinese[list])).toEqual(outlineOf(english[list]));
    }
    for (const { highlights, improvements = [], formal } of [chinese, english]) {
      expect([highlights.length, formal.length]).not.toContain(0);
      for (const items of [highlights, improvements, formal]) checkTexts(items);
    }
  },
);

/**
 * Type and platform must be equal, but module and emphasis are compared only by presence, since
 * their wording may differ between the languages.
 */
function outlineOf(items: readonly ReleaseNoteItem[] = []) {
  return items.map(({ type, platform, module, emphasis }) => [
    type,
    platform,
    Boolean(module),
    Boolean(emphasis),
  ]);
}

function checkTexts(items: readonly ReleaseNoteItem[]) {
  const texts = items.map(({ text }) => text.trim());
  expect(new Set(texts).size).toBe(texts.length);
  expect(texts).not.toContain('');
  for (const { text, emphasis } of items) {
    // Two parts mean that the emphasised words occur exactly once in the text. With two
    // occurrences, the split would give three.
    if (emphasis) expect(text.split(emphasis)).toHaveLength(2);
  }
}
