/*
 * Checks how links to videos, music, audio and posts are recognized, brought to one form and
 * turned into page, player and API addresses. Most tests are tables that pair an input with its
 * exact result, where null means that the link is refused. Many refused rows have a host that
 * merely contains a service's name. The last test limits the time that very long texts may take.
 */
import { expect, test } from 'vitest';
import { getAudioEmbed } from './audioEmbeds';
import {
  buildMobileMusicPageUrl,
  buildMusicPageUrl,
  buildMusicPlayerUrl,
  extractMusicUrl,
  normalizeMusicUrl,
  parseMusicLink,
} from './musicLinks';
import { getCanonicalThreadUrl, getThreadsEmbedUrl, getTweetId } from './postLinks';
import {
  buildVideoApiUrl,
  buildVideoPageUrl,
  buildVideoPlayerUrl,
  getCanonicalVideoUrl,
  isVideoShortLink,
  parseVideoLink,
} from './videoLinks';

const youtube = (id: string) => ({ type: 'youtube', id });
const bilibili = (id: string) => ({ type: 'bilibili', id });

// An id must have exactly 11 characters for the first service, so 10 and 12 are refused, and so is
// a user page whose name happens to have 11. Addresses with a stray `[` are no valid URLs, yet
// their video is still found. The link must begin the text.
test.each([
  ['https://www.youtube.com/watch?list=a&v=dQw4w9WgXcQ', youtube('dQw4w9WgXcQ')],
  ['https://youtube.com/watch?v=dQw4w9WgXc', null],
  ['https://youtube.com/watch?v=dQw4w9WgXcQQ', null],
  ['https://youtu.be/dQw4w9WgXcQ?t=5', youtube('dQw4w9WgXcQ')],
  ['https://m.youtube.com/shorts/dQw4w9WgXcQ/', youtube('dQw4w9WgXcQ')],
  ['https://www.youtube.com/embed/dQw4w9WgXcQ', youtube('dQw4w9WgXcQ')],
  ['https://www.youtube.com/user/elevenchars', null],
  ['https://www.youtube.com/embed/videoseries?list=a', null],
  ['https://youtu.be/../../a"b/', null],
  ['https://youtube.com.evil.example/watch?v=dQw4w9WgXcQ', null],
  ['https://evilyoutu.be/dQw4w9WgXcQ', null],
  ['https://[youtube.com/watch?a=1&v=dQw4w9WgXcQ', youtube('dQw4w9WgXcQ')],
  ['https://[youtu.be/dQw4w9WgXcQ', youtube('dQw4w9WgXcQ')],
  ['https://[www.bilibili.com/video/BV1xx411c7mD', bilibili('BV1xx411c7mD')],
  ['https://www.bilibili.com/video/BV1xx411c7mD/?p=2', bilibili('BV1xx411c7mD')],
  ['https://m.bilibili.com/video/av123', bilibili('av123')],
  ['https://www.bilibili.com/video/AV123', null],
  ['see https://youtu.be/dQw4w9WgXcQ', null],
  [undefined, null],
])('%j is the video %j', (text, video) => {
  expect(parseVideoLink(text)).toEqual(video);
});

// The whole address has to fit: a port, a user name or a second path segment rules it out.
test.each([
  ['https://b23.tv/aB1/', true],
  ['https://b23.tv:8080/aB1', false],
  ['https://me@b23.tv/aB1', false],
  ['https://b23.tv/a/b', false],
  ['https://b23.tv.evil.example/a', false],
  ['b23.tv/a', false],
])('%s is a short link to a video: %s', (address, isShort) => {
  expect(isVideoShortLink(address)).toBe(isShort);
});

const VIDEO = 'https://www.bilibili.com/video/BV1x';

// Only the part `p` and the time `t` survive, in this order, whatever their order in the link.
// `p=1` and `t=0` mean the start and are left out, so equal pages get equal addresses.
test.each([
  ['http://m.bilibili.com/video/BV1x/?spm=a&t=30&p=2', `${VIDEO}?p=2&t=30`],
  [`${VIDEO}?p=1&t=0&start_progress=1x`, VIDEO],
  [`${VIDEO}/comments`, null],
  ['https://live.bilibili.com/video/BV1x', null],
  ['https://me@www.bilibili.com/video/BV1x', null],
  ['https://evil.example/video/BV1x', null],
  ['javascript:alert()', null],
])('the video page %s is %s', (address, page) => {
  expect(getCanonicalVideoUrl(address)).toBe(page);
});

// Port 99999 makes the first address invalid, so the search goes on to the next one. That one
// keeps its capital M, because the text of the link is returned and not the parsed URL.
// Punctuation behind a link is dropped.
test.each([
  ['听这首：https://music.163.com/song?id=5。真好', 'https://music.163.com/song?id=5'],
  ['look (y.music.163.com/m/song?id=5), now', 'https://y.music.163.com/m/song?id=5'],
  ['//163cn.tv/abc!', 'https://163cn.tv/abc'],
  ['https://music.163.com.evil.example/song?id=5', null],
  ['evilmusic.163.com/song?id=5', null],
  ['https://music.163.com:99999/ and http://Music.163.com/#/x', 'http://Music.163.com/#/x'],
  ['', null],
  [5, null],
])('%j holds the music link %j', (text, link) => {
  expect(extractMusicUrl(text)).toBe(link);
});

// A type in the query wins over the page, so `/song?id=5&type=1` is an album. In `/song/5?type=1`
// the id comes from the path, and the type does, too. A type that is no number becomes 2, and 10
// is kept but has no page of its own, so its address uses `song`.
test.each([
  ['/#/playlist?id=123', { id: '123', type: 0 }, 'playlist?id=123'],
  ['/discover/toplist?id=7', { id: '7', type: 0 }, 'playlist?id=7'],
  ['/#/program?id=5', { id: '5', type: 3 }, 'djradio?id=5'],
  ['/song?id=5&type=1', { id: '5', type: 1 }, 'album?id=5'],
  ['/song?id=5&type=x', { id: '5', type: 2 }, 'song?id=5'],
  ['/song?id=5&type=10', { id: '5', type: 10 }, 'song?id=5'],
  ['/album?id=5&type=2', { id: '5', type: 2 }, 'song?id=5'],
  ['/song/5?type=1', { id: '5', type: 2 }, 'song?id=5'],
  ['/#/album/6/', { id: '6', type: 1 }, 'album?id=6'],
  ['/song?id=5a', null, 'song?id=5a'],
  ['/#/discover', null, '#/discover'],
])('the music page %s is %j', (path, link, page) => {
  expect(parseMusicLink(`https://music.163.com${path}`)).toEqual(link);
  expect(normalizeMusicUrl(`see music.163.com${path}`)).toBe(`https://music.163.com/${page}`);
});

test('a short music link names no music', () => {
  // The short domain is recognized before any id is looked for, so the path `abc` doesn't matter.
  // With a null id, normalizing falls back to the extracted link.
  expect(parseMusicLink('163cn.tv/abc')).toEqual({ id: null, type: 2, isShort: true });
  expect(normalizeMusicUrl('163cn.tv/abc')).toBe('https://163cn.tv/abc');
});

const SPOTIFY = 'https://open.spotify.com';
const PODCAST = 'podcasts.apple.com/us/podcast';

// The query `si=x` and the language prefix disappear, because the player's address is built from
// type and id alone. Albums are not among the accepted types. For podcasts, the slash before the
// query is removed.
test.each([
  [`${SPOTIFY}/intl-de/track/4uLU6hMC?si=x`, `${SPOTIFY}/embed/track/4uLU6hMC`, 86],
  [`${SPOTIFY}/playlist/37i9/`, `${SPOTIFY}/embed/playlist/37i9`, 86],
  [`${SPOTIFY}/episode/512o`, `${SPOTIFY}/embed/episode/512o`, 232],
  [`${SPOTIFY}/album/1DFi`, undefined, undefined],
  [`https://${PODCAST}/a-name/id12/?i=34`, `https://embed.${PODCAST}/a-name/id12?i=34`, 175],
  [`https://${PODCAST}/id12`, `https://embed.${PODCAST}/id12`, 175],
  [`https://${PODCAST}/id12?i=3x`, undefined, undefined],
  [`ftp://${PODCAST}/id12`, undefined, undefined],
])('%s is played by %s', (link, url, height) => {
  // A refused link gives null, which optional chaining turns into the undefined of the rows.
  expect(getAudioEmbed(link)?.url).toBe(url);
  expect(getAudioEmbed(link)?.height).toBe(height);
});

const THREADS = 'https://www.threads.com/@a.b_c';
const REDDIT = 'https://www.reddit.com/r/ADHD/comments/1ab';

// Each row names the function to call, since all three take a link and return text or null. A
// subdomain is accepted for `twitter.com` but not for `threads.net`. A link to a single comment
// loses the title of its thread, so both ways to write it give the same address.
test.each([
  [getTweetId, 'https://mobile.twitter.com/someone/status/123/photo/1', '123'],
  [getTweetId, 'https://x.com/someone/status/x', null],
  [getTweetId, 'https://netflix.com/status/123', null],
  [getThreadsEmbedUrl, 'https://threads.net/@a.b_c/post/C-x_1/', `${THREADS}/post/C-x_1/embed`],
  [getThreadsEmbedUrl, 'https://threads.net/@a.b_c', null],
  [getThreadsEmbedUrl, 'https://evil.threads.net/@a/post/C', null],
  [getCanonicalThreadUrl, 'https://old.reddit.com/r/ADHD/comments/1ab', `${REDDIT}/`],
  [getCanonicalThreadUrl, 'http://reddit.com/r/ADHD/comments/1ab/a_title/', `${REDDIT}/a_title/`],
  [getCanonicalThreadUrl, `${REDDIT}/a_title/k9z?context=3`, `${REDDIT}/comment/k9z/`],
  [getCanonicalThreadUrl, `${REDDIT}/comment/k9z/`, `${REDDIT}/comment/k9z/`],
  [getCanonicalThreadUrl, 'https://www.reddit.com/r/ADHD', null],
])('%o reads %s as %s', (read, link, answer) => {
  expect(read(link)).toBe(answer);
});

/**
 * The addresses are compared as text, so the order of the parameters counts, and the time and id
 * must come last.
 */
const PLAYER =
  'https://player.bilibili.com/player.html?page=1&as_wide=1&high_quality=1&autoplay=0&danmaku=0&no_related=1&tavrin_instance=p1';
const VIEW = 'https://api.bilibili.com/x/web-interface/view';

// A start of 0 adds no time, and 75.9 is cut to 75. Ids with `av` are sent as a bare number in
// `aid`, the others whole in `bvid`. These calls run while the table is built, before any test
// starts.
test.each([
  [buildVideoPlayerUrl('BV1x', 0, false, 'p1'), `${PLAYER}&bvid=BV1x`],
  [buildVideoPlayerUrl('av12', 75.9, false, 'p1'), `${PLAYER}&t=75&aid=12`],
  [buildVideoApiUrl(' BV1x '), `${VIEW}?bvid=BV1x`],
  [buildVideoApiUrl('AV12'), `${VIEW}?aid=12`],
  [buildVideoApiUrl('BV1x&a=b'), null],
  [buildVideoApiUrl('bv1x'), null],
  [buildVideoPageUrl({ type: 'bilibili', id: 'AV12' }), 'https://www.bilibili.com/video/av12'],
  [buildVideoPageUrl({ type: 'youtube', id: 'a' }), 'https://www.youtube.com/watch?v=a'],
  [buildMusicPageUrl({ id: '5', type: 3 }), 'https://music.163.com/#/djradio?id=5'],
  [buildMobileMusicPageUrl({ id: '5', type: 3 }), 'https://music.163.com/#/program?id=5'],
  [
    buildMusicPlayerUrl({ id: '5', type: 0 }, true, 430),
    'https://music.163.com/outchain/player?type=0&id=5&auto=1&height=430',
  ],
])('%s is built', (address, expected) => {
  expect(address).toBe(expected);
});

test('a text of a megabyte is read without delay', () => {
  // Each piece repeats something at which a search could begin or go on, such as the parts of a
  // host name. A pattern that tried again from every letter would take time that grows with the
  // square of the length.
  const texts = ['a.', '//', 'https://', 'https://[youtube.com/', 'music.163.com/ ', ',;'];
  const start = performance.now();
  for (const text of texts) {
    // `repeat` cuts the count to a whole number: the 15 characters of `music.163.com/ ` are
    // repeated 66,666 times.
    const long = text.repeat(1_000_000 / text.length);
    parseVideoLink(long);
    parseMusicLink(long);
  }
  // The limit covers all twelve calls together, two for each text.
  expect(performance.now() - start).toBeLessThan(2000);
});
