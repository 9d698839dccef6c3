/*
 * Checks how text with Markdown links is split at its references, which addresses it shows, how
 * the links to one card are rewritten, and what a search or a typed trigger sees of it.
 */
import { expect, test } from 'vitest';
import type { BoardItem } from '../card/boardItem';
import {
  extractLinks,
  findReferenceTrigger,
  replaceBoardLinkInText,
  splitReferenceSegments,
  stripReferenceUrls,
} from './referenceText';

const card = { kind: 'board', id: '7', label: 'Tea', address: 'tavrin://board/7' };
const task = { kind: 'task', id: '8', label: 'Shop', address: '/brain-dump?task=8' };

// The last row holds the difference between the kinds: a task link inside code stays plain text,
// while a card link inside code still becomes a segment.
test.each<[string, object[]]>([
  ['', [{ text: '' }]],
  ['[Tea](tavrin://board/7)', [{ text: '' }, card, { text: '' }]],
  [
    'See [Shop](/brain-dump?task=8), [web](https://example.org) and [1 [Tea](tavrin://board/7)!',
    [{ text: 'See ' }, task, { text: ', [web](https://example.org) and [1 ' }, card, { text: '!' }],
  ],
  [
    '`[Shop](tavrin://task/8)` ~~~\n[Shop](tavrin://task/8)\n~~~ `[Tea](tavrin://board/7)`',
    [
      { text: '`[Shop](tavrin://task/8)` ~~~\n[Shop](tavrin://task/8)\n~~~ `' },
      card,
      { text: '`' },
    ],
  ],
])('%j is split at its references', (text, segments) => {
  expect(splitReferenceSegments(text)).toEqual(segments);
});

test('finds the links of a text in their order, but not those in code', () => {
  const text = `[a](https://a.example "Title") 看https://b.example/x?y=1。 <http://c.example>
    \`https://no.example\` [](tavrin://task/8) https://a.example, \`\`\`
    https://no.example
    \`\`\` (**https://d.example!**)`;
  // Code is cut out before the search, end marks such as the full stop and the asterisks are
  // dropped, and a repeated address is kept.
  expect(extractLinks(text)).toEqual([
    'https://a.example',
    'https://b.example/x?y=1',
    'http://c.example',
    'tavrin://task/8',
    'https://a.example',
    'https://d.example',
  ]);
});

test('a link can be changed to another card, or replaced by its label', () => {
  const text = '[Tea](tavrin://board/7) [Tea](/board/7) [Rum](tavrin://board/9)';
  const coffee: BoardItem = { id: 'a)', type: 'text', content: 'Coffee [hot] \\' };
  // Brackets in the title become spaces, and the final backslash goes, since it would escape the
  // closing bracket of the label. The bracket in the id is encoded for the same reason.
  const link = '[Coffee  hot  ](tavrin://board/a%29)';
  expect(replaceBoardLinkInText(text, 7, coffee)).toBe(`${link} ${link} [Rum](tavrin://board/9)`);
  expect(replaceBoardLinkInText(text, 7, null)).toBe('Tea Tea [Rum](tavrin://board/9)');
});

// Only the text before the caret counts. Of three opening brackets the last two start the trigger,
// because the query can't hold a bracket, so the start is 1.
test.each([
  ['Buy [[ab', 8, { start: 4, end: 8, query: 'ab' }],
  ['[[[ab]]', 5, { start: 1, end: 5, query: 'ab' }],
  ['【【茶 叶', 5, { start: 0, end: 5, query: '茶 叶' }],
  ['[[a]b', 5, null],
  ['[[a\nb', 5, null],
  ['[a', 2, null],
])('%j with the caret at %i asks for %o', (text, caret, trigger) => {
  expect(findReferenceTrigger(text, caret)).toEqual(trigger);
});

test('the searched text holds no addresses of references', () => {
  const text =
    '[Tea](TAVRIN://board/7?a=b) tavrin://note https://www.tavrin.example/brain-dump?task=8 https://b.example';
  // An address with the app's own scheme goes even if it names no card or task, but a web address
  // goes only if it parses as a reference.
  expect(stripReferenceUrls(text)).toBe('[Tea]()   https://b.example');
});
