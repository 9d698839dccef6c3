import { expect, test, vi } from 'vitest';

vi.stubEnv('VITE_FEEDBACK_URL', 'https://forms.example/?form="a"&lang=<en>');
vi.stubEnv('VITE_SUPPORT_EMAIL', 'help@tavrin.example');
const { renderSiteShell } = await import('./renderSiteShell');

test('the footer leads to what is set, in a safe way and in its order', () => {
  const footer = renderSiteShell({ part: 'footer', pathname: '/about/' });
  expect(linksIn(footer)).toEqual(['about', 'data', 'feedback', 'contact', 'privacy', 'terms']);
  expect(footer).toContain(
    'href="https://forms.example/?form=&quot;a&quot;&amp;lang=&lt;en>" data-site-link="feedback" target="_blank" rel="noopener noreferrer"',
  );
  expect(footer).toContain('href="/about" data-site-link="about" aria-current="page"');
  expect(footer).toContain(String(new Date().getFullYear()));
});

test('the header names every module once in each menu, and marks no place within a page', () => {
  const header = renderSiteShell({ lang: 'fr', pathname: '/product' });
  expect(header).toContain('大脑降噪');
  expect(linksIn(header).filter((key) => key === 'sos')).toHaveLength(2);
  expect(header).toContain('href="/product#module-sos"');
  expect(header).not.toContain('aria-current');
  // Without an address of its own a link would lead nowhere.
  expect(header).not.toContain('strategies');
});

test('the blog finds the site from elsewhere, and has a page for each language', () => {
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
