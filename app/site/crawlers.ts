/*
 * Builds the contents of robots.txt, the sitemaps and the blog's feed as strings, and leaves
 * storing them to the caller. The main sitemap comes from the table kept by hand below, the blog's
 * from those site paths that begin with /blog, and the feed from the release notes. The XML files
 * share one declaration and one way to turn a path into an escaped address.
 */
import { getReleaseNotes } from '../src/content/releaseNotes';
import { escapeAttribute } from '../src/content/siteShell/siteTables';
import { settings } from '../src/services/settings';
import { BLOG_TEXTS } from './blog/texts';
import { SITE_PATHS } from './paths';

type Entry = [paths: string[], lastModified: string, frequency: string, priority: string];

const PRODUCT_PAGES = [
  ...['board', 'brain-dump', 'energy-menu', 'hormone-radar'],
  ...['focus-clock', 'reframer', 'calendar', 'breath-orb'],
];

/**
 * One row gives its date, frequency and priority to all its paths, so the row of product pages
 * becomes eight entries. The dates are fixed text and need a change by hand when a page changes.
 */
const ENTRIES: Entry[] = [
  [['/'], '2026-02-06', 'weekly', '1.0'],
  [['/product'], '2026-02-06', 'weekly', '0.9'],
  [['/about'], '2026-02-06', 'monthly', '0.8'],
  [PRODUCT_PAGES.map((slug) => `/product/${slug}`), '2026-10-07', 'monthly', '0.7'],
  [['/brain-dump'], '2026-10-07', 'monthly', '0.6'],
  [['/radar'], '2026-10-21', 'monthly', '0.6'],
  [['/menu', '/board', '/breath', '/clock'], '2026-10-07', 'monthly', '0.6'],
  [['/changelog'], '2026-10-23', 'weekly', '0.6'],
];

/**
 * XML allows nothing before its declaration, not even a line break, so the templates start with it
 * directly.
 */
const DECLARATION = '<?xml version="1.0" encoding="UTF-8"?>';
const SITEMAP = 'xmlns="http://www.sitemaps.org/schemas/sitemap/0.9"';

/**
 * The path must begin with a slash, as nothing is put between it and the origin.
 */
const address = (path: string) => escapeAttribute(settings.publicOrigin + path);

/** The files that search engines and feed readers ask for, by name. */
export function writeCrawlerFiles(): Record<string, string> {
  const blog = SITE_PATHS.filter((path) => path.startsWith('/blog'));
  return {
    'robots.txt': `User-agent: *
Allow: /

Sitemap: ${settings.publicOrigin}/sitemap.xml
Sitemap: ${settings.publicOrigin}/blog/sitemap-index.xml
`,
    'sitemap.xml': writeSitemap(
      ENTRIES.flatMap(([paths, lastModified, frequency, priority]) =>
        paths.map(
          (path) =>
            `<loc>${address(path)}</loc><lastmod>${lastModified}</lastmod><changefreq>${frequency}</changefreq><priority>${priority}</priority>`,
        ),
      ),
    ),
    'blog/sitemap-index.xml': `${DECLARATION}
<sitemapindex ${SITEMAP}>
  <sitemap><loc>${address('/blog/sitemap.xml')}</loc></sitemap>
</sitemapindex>
`,
    'blog/sitemap.xml': writeSitemap(blog.map((path) => `<loc>${address(path)}</loc>`)),
    'blog/rss.xml': writeFeed(),
  };
}

const writeSitemap = (entries: readonly string[]) => `${DECLARATION}
<urlset ${SITEMAP}>
${entries.map((entry) => `  <url>${entry}</url>`).join('\n')}
</urlset>
`;

/** The newest versions, with the Chinese title first and the English one behind it. */
function writeFeed(): string {
  const { title, description } = BLOG_TEXTS['zh-CN'];
  const items = getReleaseNotes(20).map(({ date, version, title, notes }) => {
    // The link is also the guid, by which feed readers recognise an item they have already shown.
    const link = address(`/blog#${version}`);
    const text = notes['zh-CN'].highlights.map(({ text }) => text).join('\n');
    return `    <item>
      <title>${escapeAttribute([title['zh-CN'], title.en].filter(Boolean).join(' · '))}</title>
      <link>${link}</link>
      <guid>${link}</guid>
      <pubDate>${new Date(date).toUTCString()}</pubDate>
      <description>${escapeAttribute(text)}</description>
    </item>`;
  });
  return `${DECLARATION}
<rss version="2.0">
  <channel>
    <title>Tavrin · ${title}</title>
    <link>${address('/blog')}</link>
    <description>${description}</description>
${items.join('\n')}
  </channel>
</rss>
`;
}
