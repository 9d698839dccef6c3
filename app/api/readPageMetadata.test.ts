/*
 * Checks what readPageMetadata makes of a page's bytes, its named type and the address that showed
 * it. The cases go through one helper that builds an answer with status 200, so nothing is
 * fetched. Titles come first, then character sets, then pages that stand in for the wanted one,
 * and last the time that huge input takes. An empty object is expected wherever no title can be
 * believed.
 */
import { expect, test } from 'vitest';
import { readPageMetadata } from './readPageMetadata';

const PAGE = 'https://a.example/2026/tea-time.html';

/**
 * A string is encoded as UTF-8, while bytes pass unchanged, as the character set cases need. The
 * shown address is the one that answered, and PAGE stays the one that was asked for.
 */
function read(html: string | Uint8Array, type = 'text/html', shown = PAGE) {
  const body = typeof html === 'string' ? Buffer.from(html) : html;
  return readPageMetadata({ url: new URL(shown), status: 200, type, body }, PAGE);
}

test.each([
  [
    'the page of a blog',
    `<title>Tea time - A blog</title><meta property="og:title" content="Tea &amp; cake">
     <meta name="description" content="How to\n  brew"><meta property="og:image" content="/tea.jpg">`,
    { title: 'Tea & cake', description: 'How to brew', icon: 'https://a.example/tea.jpg' },
  ],
  [
    'a page with a card',
    `<meta name="twitter:title" content="Tea"><meta name="twitter:image" content="//b.example/a.png">`,
    { title: 'Tea', icon: 'https://b.example/a.png' },
  ],
  [
    'a page that only tells search engines',
    `<script type="application/ld+json">{"@type":"Organization","name":"A shop"}</script>
     <script type="application/ld+json">{broken</script>
     <script type="application/ld+json">{"@graph":[{"@type":["Product"],"name":"A pot","image":["/pot.jpg"],"description":"Blue"}]}</script>`,
    { title: 'A pot', description: 'Blue', icon: 'https://a.example/pot.jpg' },
  ],
  [
    'a plain page after a drawing',
    `<svg><title>Menu</title></svg><TITLE>Tea</TITLE><link rel="shortcut icon" href="a.ico">`,
    { title: 'Tea', icon: 'https://a.example/2026/a.ico' },
  ],
  [
    'a site that calls every page by its own name',
    `<meta property="og:site_name" content="Teapedia"><meta property="og:title" content="Teapedia">
     <title>Green tea</title>`,
    { title: 'Green tea' },
  ],
  [
    'a title that nobody sees',
    '<meta property="og:title" content="&#8203;&shy;&#12644;"><title>Tea</title>',
    { title: 'Tea' },
  ],
  ['markup', '<title><b>Tea</b> &amp;amp; <i><u>cake</u></i></title>', { title: 'Tea & cake' }],
  ['a film', '<title>500 Days of Summer</title>', { title: '500 Days of Summer' }],
  ['a title that names a tag', '<title>&lt;title&gt;: a tag</title>', { title: '<title>: a tag' }],
  [
    'a picture in the reader’s own network',
    '<title>Tea</title><meta property="og:image" content="http://192.168.0.1/reboot">',
    { title: 'Tea' },
  ],
])('%s is read', (_case, html, expected) => {
  // toEqual takes an undefined field as absent, so a case without a description or icon need not
  // list it.
  expect(read(html)).toEqual(expected);
});

/**
 * Five letters of two bytes each. The first byte, b2, cannot begin a letter in UTF-8, so a wrong
 * claim of UTF-8 can be noticed.
 */
const GBK = Buffer.from('b2e8c4eacee5b9c3c4ef', 'hex');
const inGbk = (before: string) => Buffer.concat([Buffer.from(`${before}<title>`), GBK]);

test.each<[string, Uint8Array, string?]>([
  ['named by the server', inGbk(''), 'text/html; charset=GBK'],
  ['named by the page', inGbk('<meta charset=gb2312>')],
  [
    'named by an old page',
    inGbk('<meta http-equiv="Content-Type" content="text/html; charset=gbk">'),
  ],
  ['named by nobody', inGbk('')],
  ['named wrongly', inGbk('<meta charset=utf-8>'), 'text/html; charset=utf-8'],
  ['named by a word that means nothing', inGbk(''), 'text/html; charset=chinese-please'],
])('a character set %s is found', (_case, page, type) => {
  const body = Buffer.concat([page, Buffer.from('</title>')]);
  expect(read(body, type).title).toBe('茶年五姑娘');
});

const TEA_TIME = 'お茶の時間と心';
// Byte 92 is an apostrophe in windows-1252 but a control character in strict ISO-8859-1, so the
// first row expects the wider set despite the name. The ISO-2022-JP row has no byte above 7f and
// would also pass as valid UTF-8, so its escape sequences must tell it apart.
test.each<[string, string, string, string?]>([
  ['old French', 'L’été à Paris', '4c92e974e920e0205061726973', 'text/html; charset=ISO-8859-1'],
  ['unnamed French', 'L’été à Paris', '4c92e974e920e0205061726973'],
  ['old Polish', 'Żółta', 'aff3b37461', 'text/html; charset=iso-8859-2'],
  ['old Japanese', TEA_TIME, '82a8928382cc8e9e8ad482c69053', 'text/html; charset=x-sjis'],
  ['unnamed Japanese', TEA_TIME, '82a8928382cc8e9e8ad482c69053'],
  ['unnamed Japanese in EUC-JP', TEA_TIME, 'a4aac3e3a4cebbfeb4d6a4c8bfb4'],
  ['unnamed Russian', 'Погода на завтра', 'cfeee3eee4e020ede020e7e0e2f2f0e0'],
  ['unnamed Russian in KOI8-R', 'Погода на завтра', 'f0cfc7cfc4c120cec120dac1d7d4d2c1'],
  ['unnamed Korean', '내일의 날씨', 'b3bbc0cfc0c720b3afbebe'],
  ['Japanese in ISO-2022-JP', TEA_TIME, '1b2442242a4363244e3b7e345624483f341b2842'],
])('%s is read', (_kind, title, written, type) => {
  const page = Buffer.concat([Buffer.from('<title>'), Buffer.from(written, 'hex')]);
  expect(read(Buffer.concat([page, Buffer.from('</title>')]), type).title).toBe(title);
});

test('a title whose letters could not be told is left out', () => {
  // Czech in ISO 8859-2, written as the Western European letters that have the same bytes.
  const page = '<title>Poèasí ve mìstì</title><meta name="description" content="Zítra ve mìstì">';
  expect(read(Buffer.from(page, 'latin1'))).toEqual({});
  // The added title is plain ASCII and reads the same in either set, so it is kept, while the
  // description stays out.
  const named = Buffer.from(`${page}<meta property="og:title" content="Weather">`, 'latin1');
  expect(read(named)).toEqual({ title: 'Weather' });
});

test('a page in UTF-8 or UTF-16 is read as such, despite a damaged letter and a wrong name', () => {
  // The lone last byte makes the body invalid as strict UTF-8. A decoder that gave up there would
  // follow the server's wrong GBK.
  const body = Buffer.concat([
    Buffer.from('<title>茶年五姑娘</title>茶茶茶茶茶茶'),
    GBK.subarray(0, 1),
  ]);
  expect(read(body, 'text/html; charset=gbk').title).toBe('茶年五姑娘');
  const marked = Buffer.from('\uFEFF<title>茶</title>', 'utf16le');
  expect(read(marked).title).toBe('茶');
});

// Without a usable title nothing else is returned, so the description in the third row and the
// picture in the last are dropped too.
test.each([
  '<title>Just a moment...</title><h1>One more step</h1>',
  '<title>Attention Required! | Cloudflare</title>',
  '<title>Before you continue to Teapedia</title><meta name=description content="Cookies">',
  '<title>Robot Check</title>',
  '<title>百度安全验证</title>',
  '<title>404</title>',
  '<title>502 Bad Gateway</title>',
  '<title>a.example</title>',
  '<meta property="og:image" content="/a.jpg">',
])('%s does not count as the title of the page', (html) => {
  expect(read(html)).toEqual({});
});

// Both parameters lead back to PAGE, one in full and one as a path resolved against it, while the
// shown path differs.
test.each([
  'https://login.a.example/?next=https%3A%2F%2Fa.example%2F2026%2Ftea-time.html',
  'https://a.example/consent?to=%2F2026%2Ftea-time.html',
])('%s asks for a login or consent, and is not read as the page', (shown) => {
  expect(read('<title>Welcome</title>', undefined, shown)).toEqual({});
  // A parameter that holds an address is not enough: this one leads to the path /, not to the one
  // asked for.
  expect(read('<title>Tea</title>', undefined, `${PAGE}?from=/`).title).toBe('Tea');
});

test('a hostile page of two megabytes is read without a long delay', () => {
  const parts = ['<div>', '<svg>', '</b>', '<a b=', '&amp', '<!--', '<title><i>', '<script><!--'];
  const start = performance.now();
  for (const part of parts) read(part.repeat(2_000_000 / part.length));
  // This title is closed, so its text reaches toLine, which cuts it to 2,000 characters before it
  // looks for tags.
  read(`<title>${'<a>'.repeat(600_000)}</title>`);
  // Looking back from each part would take an hour. A busy machine may need some seconds without that.
  expect(performance.now() - start).toBeLessThan(30_000);
});
