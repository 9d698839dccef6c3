import { expect, test, vi } from 'vitest';
import type { PublicAnswer, PublicRequest } from './fetchPublic';
import { createHandler } from './handler';

const SITE = 'https://tavrin.example';
const OWN = { 'sec-fetch-site': 'same-origin' };

/** The service in front of a fake web, in which every address gives the same answer. */
function openService(said: unknown, more: Partial<PublicAnswer> = {}) {
  const fetchOutside = vi.fn(async (address: string, _request?: PublicRequest) => {
    const body = Buffer.from(typeof said === 'string' ? said : JSON.stringify(said));
    return { url: new URL(address), status: 200, type: 'text/html', body, ...more };
  });
  const handle = createHandler(fetchOutside);
  return {
    fetchOutside,
    ask: (path: string, headers: Record<string, string> = OWN, site = SITE) =>
      handle(new Request(`${site}/api/${path}`, { headers })),
  };
}

const VIDEO = { code: 0, data: { title: 'Sea', pic: '//i0.hdslb.com/bfs/archive/a.jpg' } };
const page = (address: string) => `link-metadata?url=${encodeURIComponent(address)}`;

test.each<[string, string, unknown, unknown]>([
  [
    page('https://a.example/a?b=c#d'),
    'https://a.example/a?b=c',
    '<title>Tea</title>',
    { metadata: { title: 'Tea' } },
  ],
  [
    page('https://a.example/pricing'),
    'https://a.example/pricing',
    '<title>Pricing</title>',
    { metadata: { title: 'Pricing', titleSource: 'page' } },
  ],
  [
    page('https://youtu.be/dQw4w9WgXcQ?t=5'),
    'https://www.youtube.com/oembed?url=https%3A%2F%2Fwww.youtube.com%2Fwatch%3Fv%3DdQw4w9WgXcQ&format=json',
    { title: 'Sea', author_name: 'A', thumbnail_url: 'https://i.ytimg.com/a.jpg' },
    { metadata: { title: 'Sea', description: 'A', icon: 'https://i.ytimg.com/a.jpg' } },
  ],
  [
    'xiaohongshu-metadata?url=https://xhslink.com/a&refresh=1',
    'https://xhslink.com/a',
    '<meta property="og:title" content="Cake">',
    { metadata: { title: 'Cake' } },
  ],
  [
    'bilibili-proxy/x/web-interface/view?aid=12&refresh=1',
    'https://api.bilibili.com/x/web-interface/view?aid=12',
    VIDEO,
    VIDEO,
  ],
  [
    'netease-proxy/api/v6/playlist/detail?id=5&n=0',
    'https://music.163.com/api/v6/playlist/detail?id=5&n=0',
    { code: 200, playlist: { name: 'Rain' } },
    { code: 200, playlist: { name: 'Rain' } },
  ],
  [
    'netease-proxy/api/song/detail?id=5&ids=[5]',
    'https://music.163.com/api/song/detail?id=5&ids=[5]',
    { code: 200, songs: [{ name: 'Rain', artists: [{ name: 'A' }], album: { picUrl: 'a' } }] },
    { code: 200, songs: [{ name: 'Rain', ar: [{ name: 'A' }], al: { picUrl: 'a' } }] },
  ],
])('%s asks %s', async (path, address, said, told) => {
  const { ask, fetchOutside } = openService(said);
  expect(await (await ask(path)).json()).toMatchObject(Object(told));
  expect(fetchOutside.mock.calls).toEqual([[address, expect.anything()]]);
});

test('a recipe is sent as plain text, so that its scripts cannot run at this address', async () => {
  const { ask, fetchOutside } = openService('<h1>茶</h1><script>steal()</script>');
  const answer = await ask('xiachufang-proxy/recipe/5?refresh=1');
  expect(await answer.text()).toMatch('<h1>茶');
  expect(fetchOutside.mock.calls[0]?.[0]).toBe('https://m.xiachufang.com/recipe/5/');
  expect(Object.fromEntries(answer.headers)).toMatchObject({
    'content-type': 'text/plain; charset=utf-8',
    'x-content-type-options': 'nosniff',
    'content-security-policy': expect.stringContaining('sandbox'),
  });
});

test.each([
  ['https://m.bilibili.com/video/BV1x?p=2&spm=a', 200, 'https://www.bilibili.com/video/BV1x?p=2'],
  ['https://evil.example/video/BV1x', 502, undefined],
  [undefined, 502, undefined],
])('a short link that leads to %s is answered with %s', async (target, status, resolvedUrl) => {
  const { ask, fetchOutside } = openService('', { target: target ? new URL(target) : undefined });
  const answer = await ask('bilibili-resolve?url=http://b23.tv/aB1');
  expect([answer.status, (await answer.json()).resolvedUrl]).toEqual([status, resolvedUrl]);
  const [address, { mayFollow, isEncrypted } = {}] = fetchOutside.mock.calls[0] ?? [];
  expect([address, isEncrypted]).toEqual(['http://b23.tv/aB1', true]);
  expect(mayFollow?.(new URL('https://b23.tv/b'))).toBe(true);
  expect(mayFollow?.(new URL('https://www.bilibili.com/video/BV1x'))).toBe(false);
});

test.each([
  '',
  'link-metadata',
  page('javascript:alert()'),
  'xiaohongshu-metadata?url=https://a.example/',
  'bilibili-proxy/x/web-interface/nav',
  'bilibili-proxy/x/web-interface/view?bvid=BV1%26a=b',
  'bilibili-resolve?url=https://a.example/',
  'xiachufang-proxy/recipe/5/../../a',
  'netease-proxy/api/logout?id=5',
  'netease-proxy/api/song/detail?id=5]',
])('nothing is asked for "%s"', async (path) => {
  const { ask, fetchOutside } = openService('');
  expect((await ask(path)).status).toBe(400);
  expect(fetchOutside).not.toHaveBeenCalled();
});

const LOCAL = 'http://localhost:4173';

test.each<[string, Record<string, string>, string, number]>([
  ['a page of ours', OWN, LOCAL, 200],
  ['another site', { 'sec-fetch-site': 'cross-site' }, LOCAL, 403],
  ['a page of another program on this machine', { 'sec-fetch-site': 'same-site' }, LOCAL, 403],
  ['a page from a file', { 'sec-fetch-site': 'cross-site', origin: 'null' }, LOCAL, 403],
  ['a page from a file', { 'sec-fetch-site': 'cross-site', origin: 'null' }, SITE, 200],
  ['the extension', { origin: 'chrome-extension://abc' }, SITE, 200],
  ['another site', { origin: 'https://evil.example' }, SITE, 403],
  [
    'a page of ours without encryption',
    { referer: 'http://nas.example/a' },
    'http://nas.example',
    200,
  ],
  ['another site', { referer: 'http://evil.example/' }, 'http://nas.example', 403],
  ['somebody else', {}, 'http://192.168.0.5:4173', 403],
  ['a tool on this machine', {}, LOCAL, 200],
  ['another site', { referer: 'http://evil.example/' }, LOCAL, 403],
])('%s that sends %j to %s is answered with %s', async (_who, headers, site, status) => {
  const { ask } = openService('<title>Tea</title>');
  expect((await ask(page('https://a.example/'), headers, site)).status).toBe(status);
});

const late = new DOMException('Late', 'TimeoutError');

test.each<[string, Partial<PublicAnswer>, number, string]>([
  ['is gone', { status: 410 }, 404, 'link_unavailable'],
  ['is asked too often', { status: 429 }, 429, 'rate_limit'],
  ['is late', { fault: late }, 504, 'timeout'],
  ['fails', { status: 503 }, 502, 'no_answer'],
])('a page that %s is reported as such', async (_case, answer, status, error) => {
  const { ask } = openService('', answer);
  const told = await ask(page('https://a.example/'));
  expect([told.status, await told.json()]).toEqual([status, { error }]);
});

test('an answer that is no JSON or not complete is an error, but a page needs only its title', async () => {
  const path = 'bilibili-proxy/x/web-interface/view?bvid=BV1x';
  expect((await openService('<title>Robot check</title>').ask(path)).status).toBe(502);
  expect((await openService(VIDEO, { fault: late }).ask(path)).status).toBe(504);
  const { ask } = openService('<title>Tea</title>', { fault: late });
  expect((await ask(page('https://a.example/'))).status).toBe(200);
});

test('an address is asked once an hour, or again when the user refreshes', async () => {
  const { ask, fetchOutside } = openService('<title>Tea</title>');
  const path = page('https://a.example/');
  await Promise.all([ask(path), ask(`${path}&refresh=1`), ask(page('https://a.example/#a'))]);
  await ask(path);
  expect(fetchOutside).toHaveBeenCalledTimes(1);
  await ask(`${path}&refresh=1`);
  expect(fetchOutside).toHaveBeenCalledTimes(2);
  vi.setSystemTime(Date.now() + 3_600_000);
  await ask(path);
  expect(fetchOutside).toHaveBeenCalledTimes(3);
});

test('one caller gets at most a fifth of the requests to a site, and of those at the same time', async () => {
  const from = (caller: string) => ({ ...OWN, 'x-real-ip': caller });
  const { ask, fetchOutside } = openService('');
  const askAll = async (caller: string, site: string, count = 100) => {
    const before = fetchOutside.mock.calls.length;
    for (let id = 0; id < count; id++) await ask(page(`${site}/${caller}/${id}`), from(caller));
    return fetchOutside.mock.calls.length - before;
  };
  expect(await askAll('10.1.1.1', 'https://a.example')).toBe(24);
  expect(await askAll('10.1.1.1', 'https://b.example')).toBe(24);
  for (const caller of ['2', '3', '4', '5']) {
    expect(await askAll(caller, 'https://a.example')).toBe(24);
  }
  expect(await askAll('6', 'https://a.example')).toBe(0);

  fetchOutside.mockClear().mockReturnValue(new Promise(() => {}));
  for (let id = 0; id < 100; id++) void ask(page(`https://${id}.example`), from('1'));
  for (let id = 100; id < 110; id++) void ask(page(`https://${id}.example`), from('2'));
  await expect.poll(() => fetchOutside.mock.calls.length).toBe(30);
});

test('the memory forgets the oldest answers first, and a site is asked at most 120 times a minute', async () => {
  const recipe = 'a'.repeat(1_000_000);
  const { ask, fetchOutside } = openService(recipe);
  const askAll = (count: number) =>
    Promise.all(Array.from({ length: count }, (_, id) => ask(`xiachufang-proxy/recipe/${id}`)));
  await askAll(21);
  await ask('xiachufang-proxy/recipe/20');
  expect(fetchOutside).toHaveBeenCalledTimes(21);
  await ask('xiachufang-proxy/recipe/0');
  expect(fetchOutside).toHaveBeenCalledTimes(22);

  for (let round = 0; round < 5; round++) await ask('xiachufang-proxy/recipe/0?refresh=1');
  const statuses = [];
  for (let id = 100; id < 200; id++)
    statuses.push((await ask(`xiachufang-proxy/recipe/${id}`)).status);
  expect(fetchOutside).toHaveBeenCalledTimes(120);
  expect(statuses.at(-1)).toBe(429);
  vi.setSystemTime(Date.now() + 60_000);
  expect((await ask('xiachufang-proxy/recipe/199')).status).toBe(200);
});
