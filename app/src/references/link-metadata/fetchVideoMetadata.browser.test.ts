/*
 * Checks with fake requests in which order the sources of video metadata are asked, which failure
 * reason comes out, and how time limits and cancelling end a request. `ask` hands out the prepared
 * answers by position and records the addresses, so the tests depend on one request to the own
 * proxy coming before those to the two public ones.
 */
import { expect, test } from 'vitest';
import { settings } from '../../services/settings';
import { fetchVideoMetadata } from './fetchVideoMetadata';
import { getJsonWithTimeout } from './getJsonWithTimeout';

// Two proxies make three web requests in all, which is why the cases below list three answers.
settings.proxyUrls = ['https://a.example/raw?url=', 'https://b.example/?'];

/**
 * The cover has no scheme and the description is empty, so `found` also checks that `https:` is
 * added and that the fallback link is used.
 */
const answer = (title: string) => ({
  code: 0,
  data: { title, pic: '//i0.hdslb.com/bfs/archive/a.jpg', desc: '' },
});
const found = (title: string) => ({
  title,
  icon: 'https://i0.hdslb.com/bfs/archive/a.jpg',
  description: 'the link',
  domain: 'bilibili.com',
});

/**
 * With code 200 the body `{}` is valid JSON without title or cover, so the source fails without a
 * known reason.
 */
const status = (code: number) => async () => new Response('{}', { status: code });
/**
 * Reasons are told from the kind of error: a `TypeError` means no network, and the name
 * `TimeoutError` in `late` a timeout.
 */
const offline = () => Promise.reject(new TypeError('Failed to fetch'));
const late = () => Promise.reject(new DOMException('Late', 'TimeoutError'));

type Answers = (() => Promise<Response>)[];

/**
 * The fake requests are answered in turn: the first one goes to Tavrin's own proxy, the next two to the
 * public ones, at the same time.
 */
async function ask(answers: Answers, options: object = {}) {
  const asked: string[] = [];
  const fetchImpl = (address: string) => {
    asked.push(address);
    // The address was just added, so the first request takes answer 0. Requests beyond the list
    // fail as if offline.
    return answers[asked.length - 1]?.() ?? offline();
  };
  const request = { videoId: 'BV1x', fallbackUrl: 'the link', fetchImpl, ...options };
  const metadata = await fetchVideoMetadata(request as Parameters<typeof fetchVideoMetadata>[0]);
  return { metadata, asked };
}

test.each<[string, unknown, Answers]>([
  ['all sources refuse', 'rate_limit', [status(429), status(429), status(429)]],
  ['all sources are late', 'timeout', [late, late, late]],
  ['there is no network', 'network', [offline, offline, offline]],
  ['the sources fail for different reasons', undefined, [status(429), late, status(429)]],
  ['no source knows the video', undefined, [status(200), status(200), status(200)]],
])('when %s the reason is %s', async (_case, failureReason, answers) => {
  const { metadata } = await ask(answers);
  // Without a shared reason the result is null, not a record with an empty reason.
  expect(metadata).toEqual(failureReason ? { isFetched: false, failureReason } : null);
});

test('each source is asked only after the one before it failed', async () => {
  const desktop = await ask([], { desktopFetchUrlInfo: async () => answer('From the site') });
  expect(desktop).toEqual({ metadata: found('From the site'), asked: [] });

  const title = async () => Response.json(answer('From a proxy'));
  const proxy = await ask([status(500), offline, title], {
    forceRefresh: true,
    // The desktop call succeeds here, but its answer lacks title and cover, so it counts as a
    // failure and the web is asked.
    desktopFetchUrlInfo: async () => ({ error: 'offline' }),
  });
  expect(proxy.metadata).toEqual(found('From a proxy'));
  const view = 'https%3A%2F%2Fapi.bilibili.com%2Fx%2Fweb-interface%2Fview%3Fbvid%3DBV1x';
  // Only the own proxy gets the refresh mark; the public ones receive the plain video address,
  // encoded.
  expect(proxy.asked).toEqual([
    '/api/bilibili-proxy/x/web-interface/view?bvid=BV1x&refresh=1',
    expect.stringMatching(new RegExp(`/raw\\?url=${view}$`)),
    expect.stringMatching(new RegExp(`\\?${view}$`)),
  ]);
});

test('no source is asked for a cancelled request or another site', async () => {
  const cancelled = new AbortController();
  // Cancels while the first request is running, so the public proxies must not be reached.
  const first = () => {
    cancelled.abort();
    return offline();
  };
  expect(await ask([first], { signal: cancelled.signal })).toMatchObject({
    metadata: null,
    asked: { length: 1 },
  });
  // This id yields no address for the video service, so nothing is requested at all.
  expect(await ask([], { videoId: 'dQw4w9WgXcQ' })).toEqual({ metadata: null, asked: [] });
});

test('a request ends after its time limit, or when the caller cancels it', async () => {
  // Never answers by itself and fails only with the signal's reason, which shows who ended the
  // request.
  const fetchImpl = (_address: unknown, { signal }: RequestInit = {}) =>
    new Promise<Response>((_, reject) => {
      signal?.addEventListener('abort', () => reject(signal.reason));
    });
  const late = getJsonWithTimeout('/', { fetchImpl, timeoutMs: 10 });
  await expect(late).rejects.toMatchObject({ name: 'TimeoutError' });

  const caller = new AbortController();
  const cancelled = getJsonWithTimeout('/', { fetchImpl, signal: caller.signal });
  caller.abort();
  await expect(cancelled).rejects.toMatchObject({ name: 'AbortError' });
});
