import { beforeEach, expect, test, vi } from 'vitest';
import { fillStorage } from '../../../../tests/page/fillStorage';
import { createFakeShell } from '../../bridge/fakeShell';
import type { LinkMetadata } from '../../records/card/linkMetadata';
import { isUsefulLinkTitle } from '../../records/card/linkTitles';
import { settings } from '../../services/settings';
import {
  fetchBoardLinkMetadata,
  fetchLinkMetadataOnce,
  fetchResolvedLinkMetadata,
} from './fetchBoardLinkMetadata';
import { JOB_SITE_ICON_URL } from './jobSite';
import { mergeLinkMetadataIfChanged, shouldFetchLinkMetadata } from './mergeMetadata';
import { cacheLinkMetadata, getCachedLinkMetadata } from './metadataCache';
import { splitNeteaseArtist } from './musicSource';
import { getFirstLinkMetadata } from './placeholderMetadata';

const PAGE = 'https://a.example/tea-time.html';

/** The answers of the fake network, by a part of the requested address. All other requests fail. */
let answers: Record<string, () => Response | Promise<Response>> = {};
const asked = vi.fn();
beforeEach(() => {
  answers = {};
  Object.assign(settings, {
    pageServiceUrl: 'https://pages.example/',
    proxyUrls: ['https://proxy.example/raw?url='],
  });
  asked.mockClear();
  vi.spyOn(console, 'warn').mockReturnValue();
  vi.spyOn(window, 'fetch').mockImplementation(async (input) => {
    const address = decodeURIComponent(String(input));
    asked(address);
    const found = Object.entries(answers).find(([part]) => address.includes(part));
    if (!found) throw new TypeError('Failed to fetch');
    return found[1]();
  });
});

const json =
  (value: unknown, status = 200) =>
  () =>
    Response.json(value, { status });
const LONG_ICON = `data:image/png;base64,${'A'.repeat(2000)}`;
const own = (title: string) => json({ metadata: { title, icon: 'https://a.example/a.png' } });

test.each([
  [PAGE, `${PAGE}#part`],
  ['https://youtu.be/dQw4w9WgXcQ', 'https://www.youtube.com/watch?v=dQw4w9WgXcQ&t=5'],
  ['https://m.bilibili.com/video/BV1xx?from=a', 'https://www.bilibili.com/video/BV1xx'],
  ['https://music.163.com/#/song?id=5', 'https://music.163.com/song?id=5'],
])('%s and %s are the same page', (left, right) => {
  cacheLinkMetadata(left, { title: 'Tea', failureReason: 'timeout' });
  expect(getCachedLinkMetadata(right)).toEqual({ title: 'Tea' });
});

test('if the storage is full, the cached titles make room for new ones', () => {
  cacheLinkMetadata('https://b.example/', { title: 'Cups', description: 'x'.repeat(20_000) });
  fillStorage();
  cacheLinkMetadata(PAGE, { title: 'Tea' });
  cacheLinkMetadata(PAGE, { title: 'Tea' });
  expect(getCachedLinkMetadata(PAGE)).toEqual({ title: 'Tea' });
  expect(getCachedLinkMetadata('https://b.example/')).toBeNull();
});

test.each([
  ['https://music.163.com/#/song?id=5', 'https://music.163.com/#/song?id=6'],
  ['https://youtube.com.evil.example/watch?v=dQw4w9WgXcQ', 'https://youtu.be/dQw4w9WgXcQ'],
  ['https://a.example/#/a', 'https://a.example/#/b'],
])('%s and %s are different pages', (left, right) => {
  cacheLinkMetadata(left, { title: 'Tea' });
  expect(getCachedLinkMetadata(right)).toBeNull();
});

test.each<[string, string, boolean]>([
  ['Tea and cake', PAGE, true],
  [' ', PAGE, false],
  ['Just a moment...', PAGE, false],
  ['403 Forbidden - nginx', PAGE, false],
  ['Sign in to tea', PAGE, true],
  ['A.example', PAGE, false],
  ['Tea time', PAGE, false],
  ['YouTube', 'https://youtu.be/dQw4w9WgXcQ', false],
  ['YouTube', PAGE, true],
  ['豆瓣', 'https://movie.douban.com/subject/1/', false],
])('the title "%s" for %s: %s', (title, address, isUseful) => {
  expect(isUsefulLinkTitle({ title }, address)).toBe(isUseful);
});

test('a title from the user stays, and a failed request changes nothing', () => {
  const edited: LinkMetadata = { title: 'Mine', titleEdited: true, icon: 'a' };
  const found: LinkMetadata = { title: 'Theirs', icon: 'b', isFetched: true };
  expect(mergeLinkMetadataIfChanged(edited, found, PAGE)).toMatchObject({
    title: 'Mine',
    icon: 'b',
  });
  expect(mergeLinkMetadataIfChanged(edited, { ...found, icon: 'a' }, PAGE)).toBe(edited);
  expect(mergeLinkMetadataIfChanged(edited, { isFetched: false, icon: 'b' }, PAGE)).toBe(edited);
});

test('a failed link is tried again after a quarter of an hour', () => {
  const failed = { title: 'a.example', isFetched: false, lastFetchAttemptAt: 0 };
  expect(shouldFetchLinkMetadata(failed, PAGE, 15 * 60_000 - 1)).toBe(false);
  expect(shouldFetchLinkMetadata(failed, PAGE, 15 * 60_000)).toBe(true);
  expect(shouldFetchLinkMetadata({ title: 'Tea' }, PAGE)).toBe(false);
});

test('cards with the same link share one request, and later cards use its cached answer', async () => {
  answers['/api/link-metadata'] = own('Tea');
  const [first, second] = await Promise.all(
    [PAGE, `${PAGE}#part`].map((address) => fetchLinkMetadataOnce(address)),
  );
  expect(first).toMatchObject({ title: 'Tea', icon: 'https://a.example/a.png', isFetched: true });
  expect(second).toBe(first);
  expect(await fetchBoardLinkMetadata(PAGE)).toMatchObject({ title: 'Tea' });
  expect(asked).toHaveBeenCalledTimes(1);
  await fetchBoardLinkMetadata(PAGE, null, true);
  expect(asked).toHaveBeenLastCalledWith(expect.stringContaining('refresh=1'));
});

test.each<[string, typeof answers, LinkMetadata]>([
  [
    'the page’s title is only its address',
    { '/api/link-metadata': json({ metadata: { title: 'Tea time', titleSource: 'page' } }) },
    { title: 'Tea time', isFetched: true },
  ],
  ['no network', {}, { title: 'a.example', isFetched: false, failureReason: 'network' }],
  [
    'the page is gone',
    { '/api/link-metadata': json({ error: 'link_unavailable' }, 410) },
    { title: 'a.example', isFetched: false, failureReason: 'not_found' },
  ],
  [
    'both services have reached their rate limit',
    { '/api/link-metadata': json({}, 429), 'pages.example': json({}, 429) },
    { title: 'a.example', isFetched: false, failureReason: 'rate_limit' },
  ],
  [
    'Tavrin’s own service is missing',
    {
      '/api/link-metadata': () => new Response('<title>Tavrin</title>'),
      'pages.example': json({
        status: 'success',
        data: { title: 'Tea', logo: { url: 'javascript:alert()' } },
      }),
    },
    { title: 'Tea', domain: 'a.example', isFetched: true },
  ],
  ...['http://192.168.0.1/reboot', LONG_ICON].map(
    (icon): [string, typeof answers, LinkMetadata] => [
      `a page shows ${icon.slice(0, 30)}`,
      { '/api/link-metadata': json({ metadata: { title: 'Tea', icon } }) },
      { title: 'Tea', isFetched: true },
    ],
  ),
])('%s', async (_case, given, expected) => {
  answers = given;
  const { lastFetchAttemptAt, ...found } = (await fetchBoardLinkMetadata(PAGE)) ?? {};
  expect(found).toMatchObject(expected);
  expect(found).not.toHaveProperty('icon');
  if (expected.isFetched) expect(found).not.toHaveProperty('failureReason');
});

const song = {
  code: 200,
  songs: [
    { name: 'Sea', ar: [{ name: 'A' }, { name: 'B' }], al: { picUrl: 'http://p.example/a.jpg' } },
  ],
};
const musicPage = `<title>Sea - A-Ha - 网易云音乐</title>
  <meta property="og:image" content="http://p.example/a.jpg">
  <meta property="og:url" content="https://music.163.com/song?id=5">`;
const recipe = `<script type="application/ld+json">{"@graph":[{"@type":["Recipe"],"name":"Cake","image":["/a.jpg"]}]}</script>`;

test.each<[string, string, typeof answers, LinkMetadata]>([
  [
    'a song',
    'https://music.163.com/song?id=5',
    { 'netease-proxy/api/song': json(song) },
    {
      title: 'Sea',
      artist: 'A / B',
      icon: 'https://p.example/a.jpg',
      description: 'NetEase Music · Single · A / B',
      numericType: 2,
    },
  ],
  [
    'a short link to music',
    'https://163cn.tv/abc',
    { 'proxy.example': () => new Response(musicPage) },
    { title: 'Sea - A-Ha', artist: 'A-Ha', numericType: 2, netEaseInfo: { id: '5', type: 2 } },
  ],
  [
    'a recipe',
    'https://www.xiachufang.com/recipe/5/',
    { 'xiachufang-proxy/recipe/5': () => new Response(recipe) },
    { title: 'Cake', icon: 'https://m.xiachufang.com/a.jpg', xiachufangResolverVersion: 3 },
  ],
  [
    'a recipe behind a captcha',
    'https://www.xiachufang.com/recipe/5/',
    { 'xiachufang-proxy': () => new Response('<h1>请完成安全验证</h1>') },
    { title: '下厨房', isFetched: false },
  ],
  [
    'a job',
    'https://www.zhipin.com/job_detail/aB-1?from=x',
    { 'url=https://www.zhipin.com/job_detail/aB-1.html': own('Cook - BOSS直聘') },
    { title: 'Cook', bossResolverVersion: 2, isFetched: true },
  ],
  [
    'a note',
    'https://www.xiaohongshu.com/explore/abc',
    { 'xiaohongshu-metadata': json({}, 429) },
    { title: '小红书', isFetched: false, failureReason: 'rate_limit' },
  ],
  [
    'a short link to a video',
    'https://b23.tv/abc',
    {
      'bilibili-resolve': json({ resolvedUrl: 'https://m.bilibili.com/video/BV1xx?p=2&t=0&spm=a' }),
      'bilibili-proxy': json({
        code: 0,
        data: { title: 'Sea', pic: '//i0.hdslb.com/bfs/archive/a.jpg', desc: '' },
      }),
    },
    { title: 'Sea', resolvedUrl: 'https://www.bilibili.com/video/BV1xx?p=2', isFetched: true },
  ],
  [
    'another application',
    'obsidian://open?vault=a',
    {},
    { title: 'Obsidian Link', domain: 'obsidian' },
  ],
])('%s', async (_case, address, given, expected) => {
  answers = given;
  expect(await fetchResolvedLinkMetadata(address)).toMatchObject(expected);
});

test('the desktop application reads pages itself', async () => {
  const shell = createFakeShell({
    'fetch-html-content': () => '<meta property="og:title" content="Sea - 小红书">',
  });
  vi.stubGlobal('desktopBridge', shell.bridge);
  const note = 'https://www.xiaohongshu.com/explore/abc';
  expect(await fetchBoardLinkMetadata(note)).toMatchObject({ title: 'Sea', isFetched: true });
  expect(asked).not.toHaveBeenCalled();
  vi.unstubAllGlobals();
});

const JOB = 'https://www.zhipin.com/job_detail/a';
const RECIPE = 'https://www.xiachufang.com/recipe/5/';
const NOTE = 'https://xhslink.com/a';
const VIDEO = 'https://youtu.be/dQw4w9WgXcQ';
const job = { title: 'Cook', bossResolverVersion: 2, icon: JOB_SITE_ICON_URL };
const now = Date.now();

test.each<[string, string, LinkMetadata, boolean]>([
  ['a job', JOB, job, false],
  ['a job that older rules have read', JOB, { ...job, bossResolverVersion: 1 }, true],
  ['a job with another icon', JOB, { ...job, icon: 'a' }, true],
  ['a job without a title', JOB, { ...job, title: 'BOSS直聘', lastFetchAttemptAt: now }, false],
  ['a recipe that older rules have read', RECIPE, { title: 'Cake' }, false],
  [
    'a recipe whose title came from a captcha',
    RECIPE,
    {
      title: '安全验证',
      isFetched: true,
      xiachufangResolverVersion: 3,
      lastFetchAttemptAt: now,
    },
    true,
  ],
  ['a note without a title', NOTE, { title: '小红书', lastFetchAttemptAt: now }, false],
  ['a note that failed long ago', NOTE, { title: '小红书', lastFetchAttemptAt: 0 }, true],
])('whether %s is asked for again', async (_case, address, known, isAsked) => {
  cacheLinkMetadata(address, known);
  await fetchBoardLinkMetadata(address);
  expect(asked.mock.calls.length > 0).toBe(isAsked);
});

test('the smaller page of a job is read by the service that runs scripts', async () => {
  const page = 'https://m.zhipin.com/mpa/html/weijd/weijd-job/a-1';
  answers['pages.example'] = json({
    status: 'success',
    data: { title: 'BOSS直聘', jobTitle: 'Cook' },
  });
  expect(await fetchBoardLinkMetadata(page)).toMatchObject({ title: 'Cook', isFetched: true });
  expect(asked).toHaveBeenLastCalledWith(
    expect.stringContaining(`url=${page}&prerender=true&waitForSelector=.job-cotent+h2+p`),
  );
});

test('a short link that leads to no video fails', async () => {
  answers['bilibili-resolve'] = json({ resolvedUrl: 'https://evil.example/video/BV1xx' });
  await expect(fetchResolvedLinkMetadata('https://b23.tv/abc')).rejects.toThrow('invalid_video');
});

test.each([PAGE, VIDEO, JOB, RECIPE, NOTE])(
  'a lost connection does not count as the answer for %s',
  async (address) => {
    await fetchBoardLinkMetadata(address);
    expect(getCachedLinkMetadata(address)).toBeNull();
  },
);

test('services are sent the address of a page without its password and fragment', async () => {
  await fetchBoardLinkMetadata('https://me:secret@a.example/a?b=c#part');
  expect(asked.mock.calls).toEqual([
    ['/api/link-metadata?url=https://a.example/a?b=c'],
    ['https://pages.example/?url=https://a.example/a?b=c'],
  ]);
});

test.each([
  'http://localhost:3000/a',
  'http://192.168.0.1/a',
  'http://nas.local/',
  'http://[::1]/',
])('no service is asked about %s', async (address) => {
  expect(await fetchBoardLinkMetadata(address)).toMatchObject({ isFetched: false });
  expect(getFirstLinkMetadata(address)).toMatchObject({ icon: '' });
  expect(asked).not.toHaveBeenCalled();
});

test('public services are asked only where a setting names them', async () => {
  Object.assign(settings, { pageServiceUrl: undefined, proxyUrls: [] });
  for (const link of [
    PAGE,
    'https://youtu.be/dQw4w9WgXcQ',
    'https://www.bilibili.com/video/BV1xx',
    'https://163cn.tv/abc',
    'https://www.zhipin.com/job_detail/a',
    'https://www.xiachufang.com/recipe/5/',
  ]) {
    await fetchBoardLinkMetadata(link);
  }
  expect(asked.mock.calls.flat().filter((address) => !address.startsWith('/api/'))).toEqual([]);
});

test('long icons that an older version cached are removed when the next page is cached', () => {
  const known = { [PAGE]: { title: 'Tea', icon: LONG_ICON } };
  localStorage.setItem('nefo-link-metadata', JSON.stringify(known));
  cacheLinkMetadata('https://b.example/', { title: 'Cake' });
  const stored = JSON.parse(localStorage.getItem('nefo-link-metadata') ?? '');
  expect(stored).toEqual({ [PAGE]: { title: 'Tea' }, 'https://b.example/': { title: 'Cake' } });
});

test('a later card gets an icon, too, if its page has none', async () => {
  answers['/api/link-metadata'] = json({ metadata: { title: 'Tea' } });
  await fetchBoardLinkMetadata(PAGE);
  expect(getFirstLinkMetadata(PAGE)).toMatchObject({
    title: 'Tea',
    icon: expect.stringContaining('domain=a.example'),
  });
});

test.each([
  ['Sea - A-Ha - 单曲 - 网易云音乐', 'A-Ha'],
  ['Sea-Mina-网易云音乐', 'Mina'],
  ['Sea', null],
])('"%s" is by %s', (title, artist) => {
  expect(splitNeteaseArtist(title)).toBe(artist);
});
