import { brotliCompressSync, deflateRawSync, deflateSync, gzipSync } from 'node:zlib';
import { expect, test, vi } from 'vitest';
import { fetchPublic } from './fetchPublic';
import { openOutsideNet, PUBLIC } from './outsideNet';

vi.mock('node:os', () => ({
  networkInterfaces: () => ({ eth0: [{ cidr: '93.184.216.7/24' }, { cidr: '2a02:1::7/64' }] }),
}));

test.each([
  'http://localhost/',
  'http://localhost./',
  'http://router/',
  'http://printer.local/',
  'http://127.1/',
  'http://0x7f000001/',
  'http://2130706433/',
  'http://017700000001/',
  'http://１２７.0.0.1/',
  'http://0/',
  'http://10.1.2.3/',
  'http://100.64.0.1/',
  'http://168.63.129.16/machine',
  'http://169.254.169.254/latest/meta-data/',
  'http://172.31.255.255/',
  'http://192.168.0.1/',
  'http://255.255.255.255/',
  'http://[::]/',
  'http://[::1]/',
  'http://[::ffff:127.0.0.1]/',
  'http://[64:ff9b::7f00:1]/',
  'http://[2002:7f00:1::]/',
  'http://[fe80::1]/',
  'http://[fd00::1]/',
  // In the networks that the fake network card above belongs to.
  'http://93.184.216.34/',
  'http://[2a02:1::8]/',
  'ftp://a.example/',
  'file:///etc/passwd',
])('%s is refused', async (address) => {
  const net = await openOutsideNet(() => expect.unreachable());
  await expect(fetchPublic(address, {}, net)).rejects.toThrow('address_refused');
  // A redirect from a public site to such an address is refused as well.
  const location = Buffer.from(address).toString('latin1');
  const evil = await openOutsideNet((_request, response) =>
    response.writeHead(302, { location }).end(),
  );
  await expect(fetchPublic('http://a.example/', {}, evil)).rejects.toThrow('address_refused');
  expect(evil.connected).toEqual([PUBLIC]);
});

test.each(['127.0.0.1', '::ffff:10.0.0.1', 'fe80::1%eth0', '192.168.1.1'])(
  'a name that leads to %s is refused, also when it led elsewhere before',
  async (address) => {
    const net = await openOutsideNet(
      ({ url }, response) => response.writeHead(302, { location: `${url}1` }).end(),
      { 'a.example': [address], 'b.example': [PUBLIC, address] },
    );
    await expect(fetchPublic('http://a.example/', {}, net)).rejects.toThrow('address_refused');
    expect(net.connected).toEqual([]);
    await expect(fetchPublic('http://b.example/', {}, net)).rejects.toThrow('address_refused');
    expect(net.connected).toEqual([PUBLIC]);
  },
);

test('a proxy address behind a name is asked only for this machine’s own user, and never by itself', async () => {
  const net = await openOutsideNet((_request, response) => response.end('Tea'), {
    'a.example': ['198.18.3.4'],
    'b.example': ['192.168.1.1'],
  });
  const ask = (address: string, isProxied?: boolean) => fetchPublic(address, { isProxied }, net);
  await expect(ask('http://a.example/')).rejects.toThrow('address_refused');
  await expect(ask('http://b.example/', true)).rejects.toThrow('address_refused');
  await expect(ask('http://198.18.3.4/', true)).rejects.toThrow('address_refused');
  expect((await ask('http://a.example/', true)).status).toBe(200);
  expect(net.connected).toEqual(['198.18.3.4']);
});

test('the login and the fragment in an address are not sent', async () => {
  const net = await openOutsideNet(({ url, headers }, response) => {
    response.end(JSON.stringify([url, headers.host, headers.authorization, headers.cookie]));
  });
  const { body } = await fetchPublic('http://me:secret@a.example/a?b#c', {}, net);
  expect(JSON.parse(String(Buffer.from(body)))).toEqual(['/a?b', 'a.example', null, null]);
});

test('redirects are followed a few times, also to paths in Chinese', async () => {
  const net = await openOutsideNet(({ url = '' }, response) => {
    if (url === '/') response.writeHead(301, { location: Buffer.from('/茶').toString('latin1') });
    if (url === '/loop') response.writeHead(302, { location: '/loop' });
    response.end(decodeURI(url));
  });
  const { url, body } = await fetchPublic('http://a.example/', {}, net);
  expect([decodeURI(url.pathname), String(Buffer.from(body))]).toEqual(['/茶', '/茶']);
  await expect(fetchPublic('http://a.example/loop', {}, net)).rejects.toThrow('too_many_redirects');
  expect(net.connected).toHaveLength(2 + 6);
});

test('with isEncrypted, a redirect to http: is asked over https:', async () => {
  const net = await openOutsideNet(({ url }, response) => {
    if (url === '/') response.writeHead(302, { location: 'http://b.example/b' });
    response.end();
  });
  // An agent for `https:` refuses requests over `http:`.
  Object.assign(net.agent ?? {}, { protocol: 'https:' });
  const { url } = await fetchPublic('http://a.example/', { isEncrypted: true }, net);
  expect(url.href).toBe('https://b.example/b');
});

test('a site gets back the cookies that it set before a redirect, and no other site gets them', async () => {
  const asked: unknown[] = [];
  const net = await openOutsideNet(({ headers }, response) => {
    asked.push([headers.host, headers.cookie]);
    const isKnown = asked.length > 2;
    const location = asked.length === 1 ? 'http://b.example/' : 'http://a.example/';
    if (!isKnown) response.writeHead(302, { location, 'set-cookie': ['a=1; Secure', 'b=2'] });
    response.end();
  });
  await fetchPublic('http://a.example/', {}, net);
  expect(asked).toEqual([
    ['a.example', undefined],
    ['b.example', undefined],
    ['a.example', 'a=1; b=2'],
  ]);
});

test('a body is sent again only after a 307 or 308, and a login only to the first site', async () => {
  const asked: unknown[] = [];
  const net = await openOutsideNet(async (request, response) => {
    const { method, headers } = request;
    const text = String(Buffer.concat(await request.toArray()));
    asked.push([headers.host, method, text, headers.authorization, headers.cookie]);
    if (asked.length === 1) response.writeHead(307, { location: 'http://a.example/again' });
    if (asked.length === 2) response.writeHead(302, { location: 'http://b.example/' });
    response.end();
  });
  const headers = { Authorization: 'me', Cookie: 'a=1' };
  await fetchPublic('http://a.example/', { method: 'POST', body: 'tea', headers }, net);
  expect(asked).toEqual([
    ['a.example', 'POST', 'tea', 'me', 'a=1'],
    ['a.example', 'POST', 'tea', 'me', 'a=1'],
    ['b.example', 'GET', '', undefined, undefined],
  ]);
});

const START = '<title>Tea</title>';

type Write = (part: Buffer) => unknown;

test.each<[string, string | undefined, Record<string, string>, (write: Write) => unknown]>([
  ['of 50 MB', undefined, {}, (write) => write(Buffer.alloc(50_000_000, ' '))],
  [
    'that grows when it is unpacked',
    undefined,
    { 'content-encoding': 'gzip' },
    (write) => write(gzipSync(START + ' '.repeat(50_000_000))),
  ],
  [
    'that never ends',
    'The operation was aborted due to timeout',
    {},
    (write) => setInterval(() => write(Buffer.from(' ')), 50).unref(),
  ],
  ['that stops half-way', 'The page stands still', {}, () => {}],
])('only the start of a page %s is read', async (_case, fault, headers, writeRest) => {
  const net = await openOutsideNet((_request, response) => {
    response.writeHead(200, headers);
    if (!headers['content-encoding']) response.write(START);
    writeRest((part) => response.write(part));
  });
  const answer = await fetchPublic('http://a.example/', { timeoutMs: 4000 }, net);
  expect(String(Buffer.from(answer.body))).toMatch(START);
  expect(answer.body.length).toBeLessThan(3_000_000);
  expect(Object(answer.fault).message).toBe(fault);
});

test.each([
  ['GZIP', gzipSync],
  ['x-gzip', gzipSync],
  ['deflate', deflateSync],
  ['deflate', deflateRawSync],
  ['br', brotliCompressSync],
  ['identity', Buffer.from],
])('a page that comes as %s is unpacked', async (packing, pack) => {
  const page = START.repeat(20_000);
  const net = await openOutsideNet((_request, response) => {
    response.writeHead(200, { 'content-encoding': packing }).end(pack(Buffer.from(page)));
  });
  const { body, fault } = await fetchPublic('http://a.example/', {}, net);
  expect([String(Buffer.from(body)), fault]).toEqual([page, undefined]);
});

test('a site that never answers ends in a timeout', async () => {
  const net = await openOutsideNet(() => {});
  const late = fetchPublic('http://a.example/', { timeoutMs: 100 }, net);
  await expect(late).rejects.toMatchObject({ name: 'TimeoutError' });
});
