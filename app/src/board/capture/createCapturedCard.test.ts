/*
 * Checks which texts become a picture, a picture with a thought, or a text card with the details
 * of a link. Each goes through one helper with fixed details.
 */
import { expect, test } from 'vitest';
import type { LinkMetadata } from '../../records/card/linkMetadata';
import { createCapturedCard } from './createCapturedCard';

const capture = (text: string) =>
  createCapturedCard(text, {
    id: 5,
    now: '2026-09-18T08:00:00.000Z',
    // Returns the link as its title, so the metadata reveals which link was chosen and how it was
    // written.
    describeLink: (title) => ({ title }),
    imageName: 'Online Image',
  });

// In the second row the path ends in `sea`, which has no ending, so `fm=webp` makes it `sea.webp`.
// The last address cannot be parsed, so its name is cut from the text.
test.each([
  ['https://a.example/b/sea.png?w=5', 'https://a.example/b/sea.png?w=5', 'sea.png'],
  ['https://a.example/sea?fm=webp&amp;w=5', 'https://a.example/sea?fm=webp&w=5', 'sea.webp'],
  ['https://images.a.example/?w=5', 'https://images.a.example/?w=5', 'Online Image'],
  ['http://[a/sea.png', 'http://[a/sea.png', 'sea.png'],
])('%s becomes a picture', (text, content, filename) => {
  const card = capture(text);
  expect(card).toMatchObject({ type: 'image', content, sourceUrl: content, filename });
  expect(card).not.toHaveProperty('thoughts');
});

const PICTURE = 'https://images.a.example/sea?w=5';

// In the last row, only the first address becomes the picture, and the second is left as the
// remark.
test.each([
  [`Look ${PICTURE} here`, 'Look here'],
  [`看海${PICTURE}，很美`, '看海，很美'],
  [`\nThe sea\r\n\n${PICTURE}\n`, 'The sea'],
  [`${PICTURE} ${PICTURE}`, PICTURE],
])('%j becomes a picture with a thought', (text, content) => {
  expect(capture(text)).toMatchObject({ type: 'image', content: PICTURE, thoughts: [{ content }] });
});

test.each([
  ['Tea', undefined],
  ...[
    `Minutes\n${PICTURE}\nTea for all`,
    `![The sea](${PICTURE} "At dawn")`,
    `<img src="${PICTURE}">`,
  ].map((text): [string, LinkMetadata] => [text, { title: PICTURE }]),
  ['[doc](https://a.example/p) and https://b.example', { title: 'https://a.example/p' }],
  ['https://a.example/?a=1&amp;copy=2', { title: 'https://a.example/?a=1&copy=2' }],
  ['https://b.example and music.163.com/song?id=5', { title: 'https://music.163.com/song?id=5' }],
  ['https://b.example/a.png 163cn.tv/a', { title: 'https://163cn.tv/a' }],
  ['tavrin://board/7', undefined],
  ['[Tea](tavrin://task/7)', undefined],
])('%s stays text, and gets the details of its first link', (text, metadata) => {
  const card = capture(text);
  // The content stays as written, even where the link in the metadata has `&` for `&amp;`.
  expect(card).toMatchObject({ type: 'text', content: text });
  expect(card?.metadata).toEqual(metadata);
});
