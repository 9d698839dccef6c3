/*
 * Checks the rules that `registerSessionInterceptors` sets up for requests. They are registered
 * once on a test network, and each case then asks that network what would become of one address or
 * its headers.
 */
import { expect, test } from 'vitest';
import { createRequestRules } from '../runtime/requestRules';
import { registerSessionInterceptors } from './site-headers';

const EMPTY = '{"code":0,"message":"0","ttl":1,"data":{"count":0,"list":[]}}';
const JSON_URL = `data:application/json;charset=utf-8,${encodeURIComponent(EMPTY)}`;

const { network, redirect, changeHeaders } = createRequestRules();
registerSessionInterceptors(network);

// An empty `callback` is skipped in favour of `cb`. `alert(1)` and `a..b` are not plain dotted
// names, so null stands for the JSON answer without any script.
test.each([
  ['https://api.bilibili.com/x/v2/history/toview/web?callback=a.$b', `a.$b(${EMPTY});`],
  ['https://api.bilibili.com/x/v2/history/toview?callback=&cb=done', `done(${EMPTY});`],
  ['https://api.bilibili.com/x/v2/history/toview?callback=alert(1)', null],
  ['https://api.bilibili.com/x/v2/history/toview?jsonp=a..b', null],
])('%s gets an empty list', (address, script) => {
  expect(redirect(address)).toBe(
    script ? `data:application/javascript;charset=utf-8,${encodeURIComponent(script)}` : JSON_URL,
  );
});

// Near misses: another path, the path only within the query, and two hosts that merely resemble
// the domain.
test.each([
  'https://api.bilibili.com/x/v2/history',
  'https://api.bilibili.com/x?from=/history/toview',
  'https://notbilibili.com/x/v2/history/toview',
  'https://bilibili.com.evil.example/x/v2/history/toview',
])('%s passes', (address) => {
  expect(redirect(address)).toBeUndefined();
});

test.each([
  ['https://www.youtube.com/embed/a', 'https://www.youtube.com', true],
  ['https://r1---sn-a.googlevideo.com/videoplayback', 'https://www.youtube.com', true],
  ['https://music.163.com/outchain/player', 'https://music.163.com', false],
  ['https://m7.music.126.163.com/a.mp3', 'https://music.163.com', false],
  ['https://notyoutube.com/', 'file://', false],
  ['https://a.example/https://www.youtube.com/', 'file://', false],
])('%s hears that %s asks', (address, origin, hidesPlatform) => {
  const sent = { origin: 'file://', referer: 'file:///', 'sec-ch-ua-platform': 'Linux' };
  // `Headers` joins values whose names differ only in capitals, so an old `origin` left beside the
  // new `Origin` would fail the comparison.
  const headers = new Headers(changeHeaders(address, sent));
  expect(headers.get('origin')).toBe(origin);
  expect(headers.get('referer')).toBe(`${origin}/`);
  expect(headers.has('sec-ch-ua-platform')).toBe(!hidesPlatform);
});
