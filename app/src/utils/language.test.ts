/*
 * Passes each stored value through `normalizeLanguageTag` and the expected tag through
 * `normalizeLanguageChoice`, so the second column is both a result and the next input.
 */
import { expect, test } from 'vitest';
import { normalizeLanguageChoice, normalizeLanguageTag } from './language';

test.each([
  ['en', 'en', 'en'],
  [' en-gb ', 'en-GB', 'en'],
  ['zh', 'zh', 'zh-CN'],
  ['fr', 'fr', 'fr'],
  ['"en"', 'en', 'en'],
  [JSON.stringify('" zh-CN"'), 'zh-CN', 'zh-CN'],
  ['"en', 'zh-CN', 'zh-CN'],
  ['no tag at all', 'zh-CN', 'zh-CN'],
  ['', 'zh-CN', 'zh-CN'],
  [7, 'zh-CN', 'zh-CN'],
])('%j is read as %s and stored as %s', (stored, tag, choice) => {
  expect(normalizeLanguageTag(stored)).toBe(tag);
  expect(normalizeLanguageChoice(tag)).toBe(choice);
});
