/*
 * Checks how an answer about a video becomes the metadata of a card, and when stored metadata
 * counts as complete. No request is made: the answers are plain objects, mostly built by one
 * helper. Both readers rely on the same check of the cover, which the last test calls directly.
 */
import { expect, test } from 'vitest';
import { hasResolvedVideoMetadata, isVideoCoverUrl, parseVideoApiResponse } from './videoMetadata';

const COVERS = 'i0.hdslb.com/bfs/archive';
const answer = (data: object) => ({ code: 0, data: { title: ' A video ', ...data } });

test.each([
  ['a cover without a scheme', answer({ pic: `//${COVERS}/a.jpg` }), `https://${COVERS}/a.jpg`],
  ['a cover with `http:`', answer({ pic: `http://${COVERS}/a.jpg` }), `https://${COVERS}/a.jpg`],
  ['the site’s empty cover', answer({ pic: `https://${COVERS}/Transparent.png` }), null],
  ['a cover from elsewhere', answer({ pic: 'https://evil.example/bfs/archive/a.jpg' }), null],
  ['no cover', answer({}), null],
])('%s is read', (_case, stored, icon) => {
  expect(parseVideoApiResponse(stored)).toEqual({ title: 'A video', icon, domain: 'bilibili.com' });
});

// Only an empty text takes the fallback. With null, which is not a string, the description is left
// out.
test.each([
  [{ desc: '' }, 'the link'],
  [{ desc: 'About it' }, 'About it'],
  [{ desc: null }, undefined],
])('%j describes itself as %j', (data, description) => {
  expect(parseVideoApiResponse(answer(data), 'the link')?.description).toBe(description);
});

test.each([null, 'x', {}, { code: -404, data: {} }, { code: 0 }, { ...answer({}), error: 'x' }])(
  '%j says nothing about a video',
  (stored) => {
    expect(parseVideoApiResponse(stored)).toBeNull();
  },
);

test.each([
  ['A video', `//${COVERS}/a.jpg`, true],
  ['Bilibili Video ', `https://${COVERS}/a.jpg`, false],
  ['A video', `https://${COVERS}/transparent.png`, false],
  ['A video', 'https://hdslb.com.evil.example/bfs/archive/a.jpg', false],
  [undefined, undefined, false],
])('title %j with cover %j is complete: %j', (title, icon, is) => {
  expect(hasResolvedVideoMetadata({ title, icon })).toBe(is);
});

test('a cover with an invalid address is compared as text', () => {
  // The unclosed bracket makes it unparsable, so only the search for host and path remains.
  expect(isVideoCoverUrl(`https://[${COVERS}/a.jpg`)).toBe(true);
});
