/*
 * Checks that a damaged JSON list is split into a valid list and an untouched rest, compared
 * character for character, so even null bytes must survive in the rest.
 */
import { expect, test } from 'vitest';
import { cutAtDamage } from './cutAtDamage';

/**
 * The escaped quotes and the quoted bracket must not count as structure, and the inner list closes
 * at depth 2, so neither ends the record.
 */
const tea = '{"id":1,"text":"Tea, \\"green\\" ]","subtasks":[{"id":2}]}';

test.each<[string, string, string | null, string]>([
  ['cut in a record', `[${tea},{"id":3,"text":"Mi`, `[${tea}]`, '{"id":3,"text":"Mi'],
  ['cut in the first record', '[{"id":3,"te', null, '[{"id":3,"te'],
  ['cut between two records', `[${tea},${tea}`, `[${tea},${tea}]`, ''],
  ['cut behind a comma', `[${tea},`, `[${tea}]`, ''],
  ['damaged in the middle', `[${tea},{"id":\0\0\0},${tea}]`, `[${tea}]`, `{"id":\0\0\0},${tea}]`],
  [
    'without a quote',
    `[${tea},{"id":3,"text":Milk"},${tea}]`,
    `[${tea}]`,
    `{"id":3,"text":Milk"},${tea}]`,
  ],
  ['with more behind its end', `[${tea}]\0\0`, `[${tea}]`, '\0\0'],
  ['of names', '["Home","Wor', '["Home"]', '"Wor'],
  ['no list', '{"startDate":"2026-0', null, '{"startDate":"2026-0'],
])('a list that is %s keeps every complete record before that', (_case, text, list, rest) => {
  expect(cutAtDamage(text)).toEqual([list, rest]);
});
