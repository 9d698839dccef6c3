/*
 * Checks the rendered header and footer as strings, without a page. The cases cover the site's own
 * pages and the blog, which differ in their addresses and in how the language is changed.
 */
import { expect, test, vi } from 'vitest';

// The settings must be in place before the import below, because `siteTables` builds its links
// while it loads.
vi.stubEnv('VITE_FEEDBACK_URL', 'https://forms.example/?form="a"&lang=<en>');
vi.stubEnv('VITE_SUPPORT_EMAIL', 'help@tavrin.example');
const { renderSiteShell } = await import('./renderSiteShell');

test('the footer has the links from the settings, escaped and in order', () => {
  const footer = renderSiteShell({ part: 'footer', pathname: '/about/' });
  expect(linksIn(footer)).toEqual(['about', 'data', 'feedback', 'contact', 'privacy', 'terms']);
  // The `>` stays as it is, since `escapeAttribute` replaces only `&`, the double quote and `<`.
  expect(footer).toContain(
    'href="https://forms.example/?form=&quot;a&quot;&amp;lang=&lt;en>" data-site-link="feedback" target="_blank" rel="noopener noreferrer"',
  );
  // The page was given as `/about/`, so this also shows that a slash at the end is ignored.
  expect(footer).toContain('href="/about" data-site-link="about" aria-current="page"');
  expect(footer).toContain(String(new Date().getFullYear()));
});

test('the header has every module once in each menu, and marks no links within a page as current', () => {
  // A language other than `en` falls back to Chinese, hence the Chinese module name below.
  const header = renderSiteShell({ lang: 'fr', pathname: '/product' });
  expect(header).toContain('大脑降噪');
  // Once in the wide menu and once in the mobile one.
  expect(linksIn(header).filter((key) => key === 'sos')).toHaveLength(2);
  expect(header).toContain('href="/product#module-sos"');
  expect(header).not.toContain('aria-current');
  // A link without an address in the settings is left out.
  expect(header).not.toContain('strategies');
});

test('the blog links to the site by full addresses, and to its own page in each language', () => {
  const header = renderSiteShell({
    blog: true,
    lang: 'en',
    pathname: '/blog/en/',
    zhUrl: '/blog/a',
  });
  expect(header).toContain('href="https://tavrin.example/product/board"');
  expect(header).toContain('href="/blog/en" data-site-link="blog" aria-current="page"');
  expect(header).toContain('<a href="/blog/a" lang="zh-CN" hreflang="zh-CN">CN</a>');
  expect(header).not.toContain('<button');
});

const linksIn = (markup: string) =>
  [...markup.matchAll(/data-site-link="(\w+)"/g)].map(([, key]) => key);
