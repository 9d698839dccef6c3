/*
 * Runs one key on each marked text and compares the outcome, or null where the key makes no edit.
 * The marks become offsets for `getMarkdownShortcutEdit`, and `show` applies the returned edit and
 * puts the marks back, so a case checks text and selection together.
 */
import { expect, test } from 'vitest';
import { getMarkdownShortcutEdit, type TextEdit } from './getMarkdownShortcutEdit';

// A bar marks the caret, and two bars the selection.
test.each([
  ['Mod+b', 'a |word| here', 'a **|word|** here'],
  ['Mod+b', 'a **|word|** here', 'a |word| here'],
  ['Mod+i', 'a **|word|** here', 'a ***|word|*** here'],
  ['Mod+i', 'a ***|word|*** here', 'a **|word|** here'],
  ['Mod+e', '||', '`||`'],
  ['Mod+k', 'see |this|', 'see [this](|https://|)'],
  ['Mod+k', '||', '[](|https://|)'],
  ['Mod+Alt+2', 'one\n- tw||o', 'one\n## tw||o'],
  ['Mod+Alt+2', '\n## ||', '\n||'],
  ['Mod+Shift+9', '- [ ] milk||', 'milk||'],
  ['Mod+Shift+8', '3) milk||', '- milk||'],
  ['Enter', '- [x] milk||', '- [x] milk\n- [ ] ||'],
  ['Enter', 'one\n  9) milk||', 'one\n  9) milk\n  10) ||'],
  ['Enter', '> quote||', '> quote\n> ||'],
  ['Enter', '- mi||lk', '- mi\n- ||lk'],
  ['Enter', '1. milk\n3. ||', '1. milk\n||'],
  ['Enter', '||- milk', null],
  ['Enter', '```\n- milk||', null],
  ['Shift+Enter', '- milk||', null],
  ['Tab', '- o|ne\ntw|o', '  - o|ne\n  tw|o'],
  ['Shift+Tab', '|    - one\n\t- two|', '|  - one\n- two|'],
  ['Tab', 'one||', null],
] as const)('%s in %j', (keys, before, after) => {
  const [left = '', selected = '', right = ''] = before.split('|');
  const value = left + selected + right;
  const start = left.length;
  const key = keys.split('+').at(-1) ?? '';
  // A digit key reports `&` as its character, so these cases pass only if the digit is taken from
  // `code`. For other keys, `code` becomes something like `Digitb`, which doesn't count as a
  // digit.
  const edit = getMarkdownShortcutEdit(value, start, start + selected.length, {
    key: /\d/.test(key) ? '&' : key,
    code: `Digit${key}`,
    metaKey: false,
    ctrlKey: keys.includes('Mod'),
    altKey: keys.includes('Alt'),
    shiftKey: keys.includes('Shift'),
  });
  expect(edit && show(value, edit)).toBe(after);
});

function show(value: string, { start, end, text, selection }: TextEdit): string {
  // An edit without a selection leaves the caret behind the inserted text, as after Enter in a
  // list.
  const caret = start + text.length;
  const [from, to] = selection ?? [caret, caret];
  const result = value.slice(0, start) + text + value.slice(end);
  return `${result.slice(0, from)}|${result.slice(from, to)}|${result.slice(to)}`;
}
