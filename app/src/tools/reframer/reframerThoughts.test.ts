/*
 * Checks how stored thoughts are completed, filtered and given ids, and how the preset lists of
 * the two languages replace each other. The lists below are shared by several tests, which only
 * read them.
 */
import { expect, test } from 'vitest';
import {
  applyThoughtOverrides,
  createReframerThought,
  getPresetThoughts,
  hashThoughtKey,
  isPresetThoughtList,
  normalizeReframerThoughts,
} from './reframerThoughts';

const english = getPresetThoughts('en');
/**
 * There is no list under this name. Any language that begins with "zh" gets the 'zh-CN' one.
 */
const chinese = getPresetThoughts('zh-TW');
const [preset] = chinese;

// Only the fields named in the last column are compared, so each case shows just what it is about.
test.each([
  ['an older record', { neg: ' No ', pos: 'Yes', tag: ' Work ' }, { neg: 'No', tags: ['Work'] }],
  ['one without tags', { id: 'a', neg: 'No', pos: 'Yes', tags: [' '] }, { id: 'a', tags: ['Any'] }],
  ['a thought with unknown fields', { neg: 'No', pos: 'Yes', color: 1 }, { color: 1 }],
  ['a preset of either language', { neg: preset?.neg, pos: preset?.pos }, { id: preset?.id }],
])('%s is completed', (_case, stored, expected) => {
  expect(normalizeReframerThoughts([stored], 'Any')).toMatchObject([expected]);
});

test('anything that is not a thought is left out', () => {
  expect(normalizeReframerThoughts({ neg: 'No', pos: 'Yes' })).toEqual([]);
  const broken = [null, 'No', 3, {}, { neg: ' ', pos: 'Yes' }, { neg: 'No', pos: null }];
  expect(normalizeReframerThoughts(broken)).toEqual([]);
  expect(createReframerThought({ neg: 'No', pos: ' ' })).toBeNull();
});

test('thoughts without an id get the same id on every device', () => {
  const thought = { neg: 'No', pos: 'Yes', tags: ['Work', 'Home'] };
  // The second copy is hashed with a count of 1 instead of 0, which raises the hash by one. The
  // hash is negative here, so its absolute value drops by one, from j8 to j7.
  const ids = normalizeReframerThoughts([thought, thought]).map(({ id }) => id);
  expect(ids).toEqual(['thought-6ps8j8', 'thought-6ps8j7']);
  // The hash of this text is the lowest 32-bit number, whose absolute value does not fit into 32 bits.
  expect(hashThoughtKey('polygenelubricants')).toBe('zik0zk');
});

test('both languages have the same presets, and one list can replace the other', () => {
  expect(new Set(english.map(({ id }) => id)).size).toBe(24);
  expect(chinese.map(({ id, tags }) => [id, tags.length])).toEqual(
    english.map(({ id, tags }) => [id, tags.length]),
  );
  expect(applyThoughtOverrides(chinese.slice(3), english)).toEqual(english.slice(3));
});

test('a list with a single thought of the user is no preset list', () => {
  const own = createReframerThought({ neg: 'No', pos: 'Yes' });
  expect(isPresetThoughtList(english.slice(5))).toBe(true);
  expect(isPresetThoughtList([...english, own])).toBe(false);
  // `every` is true for an empty list, so this case depends on the separate check of the length.
  expect(isPresetThoughtList([])).toBe(false);
});
