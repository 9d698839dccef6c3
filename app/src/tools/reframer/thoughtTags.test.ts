import { expect, test } from 'vitest';
import { ALL_TAGS_FILTER, chooseTag, getChosenTags } from './thoughtTags';

const TAGS = ['Rest', 'Work'];

test.each([
  [[ALL_TAGS_FILTER], 'Rest', ['Rest']],
  [['Rest'], 'Work', ['Rest', 'Work']],
  [['Rest', 'Work'], 'Rest', ['Work']],
  [['Rest'], 'Rest', []],
  [['Rest'], ALL_TAGS_FILTER, []],
  // A merge of two devices can leave "all tags" together with a single tag.
  [[ALL_TAGS_FILTER, 'Rest'], 'Rest', ['Rest']],
  [['Gone'], 'Rest', ['Rest']],
])('with %j stored, choosing "%s" shows %j', (stored, tag, expected) => {
  expect(getChosenTags(chooseTag(stored, tag), TAGS)).toEqual(expected);
});
