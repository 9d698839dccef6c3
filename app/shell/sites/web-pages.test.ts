/*
 * Tests the page requests against a local server that answers through `openOutsideNet`, so the
 * real `fetchPublic` takes part. Each test supplies the server's answers, and a mocked clock
 * decides the age of remembered answers. Timeouts still run in real time.
 */
import type { RequestListener } from 'node:http';
import { expect, test, vi } from 'vitest';
import { fetchPublic } from '../../api/fetchPublic';
import { openOutsideNet } from '../../api/outsideNet';
import type { Clock, ShellWindow } from '../runtime/desktopRuntime';
import { createWebPages } from './web-pages';

async function openPages(answer: RequestListener) {
  const net = await openOutsideNet(answer);
  const now = vi.fn(() => 0);
  // `now` is all that `createWebPages` takes from the clock, so a partial one is enough.
  const pages = createWebPages((...asked) => fetchPublic(...asked, net), {
    now,
  } as Partial<Clock> as Clock);
  const caller = {} as ShellWindow;
  return {
    now,
    fetchInfo: (address: string) => pages['fetch-url-info'](caller, address),
    fetchHtml: (address: string, options = {}) =>
      pages['fetch-html-content'](caller, address, options),
  };
}

test('an answer of a site is remembered for ten minutes, but a failure is not', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const answer = vi.fn<RequestListener>(
    (_request, response) => void response.end('{"title":"Tea"}'),
  );
  // The two answers queued here are used up first, a bad status and then a JSON error. Neither may
  // be remembered, so the third question reaches the server again and gets the title.
  answer.mockImplementationOnce((_request, response) => void response.writeHead(503).end());
  answer.mockImplementationOnce((_request, response) => void response.end('{"error":"busy"}'));
  const { fetchInfo, now } = await openPages(answer);
  const ask = () => fetchInfo('http://a.example/info');

  expect(await ask()).toEqual({ error: 'HTTP error! status: 503' });
  expect(await ask()).toEqual({ error: 'busy' });
  expect(await ask()).toEqual({ title: 'Tea' });
  // An age of exactly 600,000 ms still counts as fresh, so the server has been asked three times,
  // not four.
  now.mockReturnValue(600_000);
  expect(await ask()).toEqual({ title: 'Tea' });
  expect(answer).toHaveBeenCalledTimes(3);
  // One millisecond more and the answer is requested anew.
  now.mockReturnValue(600_001);
  await ask();
  expect(answer).toHaveBeenCalledTimes(4);
});

test.each([
  ['file:///etc/passwd', 'disallowed_scheme'],
  ['tea', 'Invalid URL'],
  ['http://127.0.0.1/', 'address_refused'],
  ['http://a.example/home', 'address_refused'],
  ['http://a.example/endless', 'too_large'],
])('%s gives no page', async (address, error) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { fetchHtml, fetchInfo } = await openPages(({ url }, response) => {
    // The first address is allowed and only the redirect leads to a private one, so the check has
    // to cover redirects too.
    if (url === '/home') response.writeHead(302, { location: 'http://192.168.0.1/' }).end();
    else response.end(Buffer.alloc(11 * 1024 * 1024, 'a'));
  });
  expect(await fetchHtml(address)).toEqual({ error });
  expect(await fetchInfo(address)).toEqual({ error });
});

test('a request to the video site is given up after two seconds', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  // This server never answers, so only the timeout can end the request.
  const { fetchInfo } = await openPages(() => {});
  const start = performance.now();
  expect(await fetchInfo('http://api.bilibili.com/x')).toEqual({ error: 'timeout' });
  // The limit for this site is 2200 ms and the general one is 3500 ms, so a bound of 3000 ms shows
  // which of them was used.
  expect(performance.now() - start).toBeLessThan(3000);
});

test('a page is requested with the headers that its site needs, or with those of the caller', async () => {
  // The server sends back what it received, as JSON.
  const { fetchHtml } = await openPages(async (request, response) => {
    const body = (await request.setEncoding('utf8').toArray()).join('');
    response.end(JSON.stringify({ ...request.headers, method: request.method, body }));
  });
  // A failed request gives an object instead of text, which `String` turns into something that
  // isn't JSON, so the test stops here.
  const ask = async (...asked: Parameters<typeof fetchHtml>) =>
    JSON.parse(String(await fetchHtml(...asked)));

  expect(await ask('http://book.douban.com/')).toMatchObject({
    referer: 'https://www.douban.com/',
    cookie: expect.stringMatching(/^bid=[A-Za-z\d]{11}$/),
    'user-agent': expect.stringContaining('Macintosh'),
  });
  // This host only begins with the name of the review site, so it must not get the cookie.
  expect(await ask('http://douban.com.evil.example/')).not.toHaveProperty('cookie');

  // The name is in small letters on purpose: it must still replace the default `User-Agent`.
  const options = { method: 'POST', body: 'tea', headers: { 'user-agent': 'Kettle' } };
  expect(await ask('http://a.example/', options)).toMatchObject({
    method: 'POST',
    body: 'tea',
    'user-agent': 'Kettle',
  });
});
