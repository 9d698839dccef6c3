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
const chinese = getPresetThoughts('zh-TW');
const [preset] = chinese;

test.each([
  ['an older record', { neg: ' No ', pos: 'Yes', tag: ' Work ' }, { neg: 'No', tags: ['Work'] }],
  ['one without tags', { id: 'a', neg: 'No', pos: 'Yes', tags: [' '] }, { id: 'a', tags: ['Any'] }],
  ['fields it does not know', { neg: 'No', pos: 'Yes', color: 1 }, { color: 1 }],
  ['a preset of either language', { neg: preset?.neg, pos: preset?.pos }, { id: preset?.id }],
])('%s becomes a whole thought', (_case, stored, expected) => {
  expect(normalizeReframerThoughts([stored], 'Any')).toMatchObject([expected]);
});

test('whatever is no thought is left out', () => {
  expect(normalizeReframerThoughts({ neg: 'No', pos: 'Yes' })).toEqual([]);
  const broken = [null, 'No', 3, {}, { neg: ' ', pos: 'Yes' }, { neg: 'No', pos: null }];
  expect(normalizeReframerThoughts(broken)).toEqual([]);
  expect(createReframerThought({ neg: 'No', pos: ' ' })).toBeNull();
});

test('records without an id get the ids that every other device gives them', () => {
  const thought = { neg: 'No', pos: 'Yes', tags: ['Work', 'Home'] };
  const ids = normalizeReframerThoughts([thought, thought]).map(({ id }) => id);
  expect(ids).toEqual(['thought-6ps8j8', 'thought-6ps8j7']);
  // Its hash is the lowest number of all, which has no positive counterpart in 32 bits.
  expect(hashThoughtKey('polygenelubricants')).toBe('zik0zk');
});

test('both languages have the same presets, and each can stand for the other', () => {
  expect(new Set(english.map(({ id }) => id)).size).toBe(24);
  expect(chinese.map(({ id, tags }) => [id, tags.length])).toEqual(
    english.map(({ id, tags }) => [id, tags.length]),
  );
  expect(applyThoughtOverrides(chinese.slice(3), english)).toEqual(english.slice(3));
});

test('a single thought of the user makes the list their own', () => {
  const own = createReframerThought({ neg: 'No', pos: 'Yes' });
  expect(isPresetThoughtList(english.slice(5))).toBe(true);
  expect(isPresetThoughtList([...english, own])).toBe(false);
  expect(isPresetThoughtList([])).toBe(false);
});
