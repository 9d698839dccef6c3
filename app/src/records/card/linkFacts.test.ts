/*
 * Checks which link a text stands for, and what is derived from a card's links: whether it is only
 * a link, has several, refers to other cards or tasks, or points to a video or music. The first
 * table covers finding the address inside prose, the second the facts read from whole cards.
 */
import { expect, test } from 'vitest';
import type { BoardItem } from './boardItem';
import { getCardLink, type LinkFacts, readLinkFacts } from './linkFacts';

test.each([
  ['[doc](https://a.example/p)', 'https://a.example/p'],
  ['看 https://a.example/p，很好', 'https://a.example/p'],
  ['（见 https://a.example/p）很好', 'https://a.example/p'],
  ["It is 'https://a.example/p'.", 'https://a.example/p'],
  ['It is https://a.example/wiki/Ring_(film).', 'https://a.example/wiki/Ring_(film)'],
  ['<https://a.example/p>', 'https://a.example/p'],
  ['**https://a.example/p**，很好', 'https://a.example/p'],
  ['see (**`https://a.example/p`**).', 'https://a.example/p'],
  ['**See** https://a.example/p**', 'https://a.example/p**'],
  ['_https://a.example/a_b', 'https://a.example/a_b'],
  ['~~music.163.com/song?id=5~~', 'https://music.163.com/song?id=5'],
  [
    'obsidian://open?vault=x first, then music.163.com/song?id=5',
    'https://music.163.com/song?id=5',
  ],
  ['https://，', null],
  ['TODO: call mum', null],
])('%j stands for %j', (text, link) => {
  expect(getCardLink(text)).toBe(link);
});

const TWO_MENTIONS = '[A](tavrin://board/1) and [B](tavrin://task/2)';

// A remark beside a video still leaves a rich link, whereas a plain link within a sentence is
// none. Stored music details count only while the text still holds a music link: `Call mum`
// ignores them, and a short link takes its id from them, with the number 5 becoming the text `5`.
// Repeating one address does not make several links.
test.each<[string, Partial<BoardItem>, Partial<LinkFacts>]>([
  [
    'only a link',
    { content: ' https://a.example/p\n' },
    { isLinkOnly: true, isRichLink: true, externalLink: 'https://a.example/p' },
  ],
  [
    'words right behind a link',
    { content: 'https://youtu.be/dQw4w9WgXcQ晚饭后一起看' },
    { isLinkOnly: false, isRichLink: false },
  ],
  ['a link in a sentence', { content: 'see https://a.example/p' }, { isRichLink: false }],
  [
    'the same link twice',
    { content: '[https://a.example/p](https://a.example/p). See **https://a.example/p**.' },
    { isMultiLink: false },
  ],
  ['two links', { content: 'https://a.example/p https://a.example/q' }, { isMultiLink: true }],
  [
    'two links to cards or tasks',
    { content: TWO_MENTIONS, metadata: {} },
    { isMultiLink: false, hasReferences: true, externalLink: null, isRichLink: false },
  ],
  [
    'a link to a card by its web address',
    { content: 'https://tavrin.example/brain-dump?task=5' },
    { reference: { kind: 'task', sourceId: '5' }, externalLink: null, isRichLink: false },
  ],
  [
    'a link that must not be opened',
    { content: 'javascript://a.example/%0Aalert(1)' },
    { externalLink: null, isRichLink: false },
  ],
  [
    'a video with a remark',
    { content: 'Look https://youtu.be/dQw4w9WgXcQ !' },
    { video: { type: 'youtube', id: 'dQw4w9WgXcQ' }, isLinkOnly: false, isRichLink: true },
  ],
  [
    'a drawing',
    { type: 'image', content: 'data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg">' },
    { externalLink: null },
  ],
  [
    'an image from elsewhere',
    { type: 'image', content: 'https://a.example/cat.png' },
    { externalLink: 'https://a.example/cat.png' },
  ],
  [
    'a short music link whose target is known',
    { content: '163cn.tv/a', metadata: { netEaseInfo: { id: 5, type: 1 } } },
    { music: { id: '5', type: 1 }, isLinkOnly: true },
  ],
  [
    'a text that replaced its music link',
    { content: 'Call mum', metadata: { netEaseInfo: { id: '5', type: 1 } } },
    { music: null, isRichLink: false },
  ],
  [
    'a short music link whose target is unknown',
    { content: '163cn.tv/a', metadata: { netEaseInfo: { id: null, type: 2, isShort: true } } },
    { music: { id: null, type: 2, isShort: true } },
  ],
])('a card with %s', (_case, card, facts) => {
  // Only the fields named in a row are compared, so a row says nothing about the other facts of
  // its card.
  expect(readLinkFacts({ id: 1, type: 'text', content: '', ...card })).toMatchObject(facts);
});
