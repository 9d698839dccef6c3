/*
 * Checks that page titles are cut down to the name of the piece, and that sentences give no
 * artist.
 */
import { expect, test } from 'vitest';
import { getMusicArtist, getMusicTitle } from './musicTitle';

// The last row's long runs of blanks would take a search that retries at each blank very long.
test.each([
  ['Rain - 网易云音乐 - 专辑', undefined, 'Rain'],
  ['Rain -netease music', undefined, 'Rain'],
  ['Rain - Mina - 单曲 - 网易云音乐', 'Mina', 'Rain'],
  ['Rain - Mina', 'Lou', 'Rain - Mina'],
  ['歌曲名《雨》，由 Mina 演唱', 'Mina', '雨'],
  [`Rain${' '.repeat(1e5)}-${' '.repeat(1e5)}x`, undefined, expect.stringMatching(/x$/)],
])('%.40s is shown by its name', (pageTitle, artist, shown) => {
  expect(getMusicTitle(pageTitle, artist)).toEqual(shown);
});

test('a sentence about a song is no artist', () => {
  expect([getMusicArtist('歌曲名《雨》'), getMusicArtist('Mina')]).toEqual(['', 'Mina']);
});
