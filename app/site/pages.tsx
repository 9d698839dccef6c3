/*
 * Turns an address of the site into a complete HTML document, returned as a string. `renderPage`
 * takes one of three ways: a redirect, a blog page, or an entry of `PAGES`, whose title tags and
 * content are rendered and handed to `writeDocument`. The markup is static and React does not run
 * on it in the browser, so a page reacts to its visitor only through the scripts named in its
 * entry or added for all pages.
 */
import type { ReactElement } from 'react';
import { renderToStaticMarkup } from 'react-dom/server';
import { BlogPage, type BlogTopic } from './blog/BlogPage';
import { BLOG_TEXTS } from './blog/texts';
import { AboutPage } from './pages/AboutPage';
import { DataPage } from './pages/DataPage';
import { DownloadPage } from './pages/DownloadPage';
import { EmbedPage } from './pages/EmbedPage';
import { PrivacyPage, TermsPage } from './pages/legalPages';
import { ModulePage } from './pages/ModulePage';
import { ProductPage } from './pages/ProductPage';
import type { SitePath } from './paths';
import { Text } from './texts';
import { writeDocument, writeRedirect } from './writeDocument';

export { writeCrawlerFiles } from './crawlers';

type SitePage = {
  /** The key of the page's title. */
  title: string;
  /**
   * Also a key. Without one, `renderPage` puts the title in its place.
   */
  description?: string;
  /**
   * Created once, when this module loads, and rendered anew at each call of `renderPage`.
   */
  content: ReactElement;
  /** Scripts of this page alone, besides those of all pages. */
  scripts?: string[];
  styles: string[];
};

const TEXT_STYLES = ['styles/texts.css'];

/**
 * Selects by the same prefix that `isBlogPath` tests at run time. If the two differed, the
 * narrowing in `renderPage` would be wrong without an error.
 */
type BlogPath = Extract<SitePath, `/blog${string}`>;

/**
 * The key type leaves out the addresses that `renderPage` handles before its lookup. Any other
 * address added to `SitePath` fails to compile until it has an entry here.
 */
const PAGES: Record<Exclude<SitePath, BlogPath | '/privacy-policy'>, SitePage> = {
  '/product': {
    title: 'landing.title',
    description: 'landing.meta_description',
    content: <ProductPage />,
    scripts: ['demos/product.ts'],
    styles: ['styles/start.css'],
  },
  '/product/board': modulePage('board', 'board_page'),
  '/product/brain-dump': modulePage('brain-dump', 'brain_dump_page'),
  '/product/breath-orb': modulePage('breath-orb', 'breath_orb_page'),
  '/product/calendar': modulePage('calendar', 'calendar_page'),
  '/product/energy-menu': modulePage('energy-menu', 'energy_menu_page'),
  '/product/focus-clock': modulePage('focus-clock', 'focus_clock_page'),
  '/product/hormone-radar': modulePage('hormone-radar', 'hormone_radar_page'),
  '/product/reframer': modulePage('reframer', 'reframer_page'),
  '/about': {
    title: 'about_page.title',
    description: 'about_page.meta.description',
    content: <AboutPage />,
    styles: TEXT_STYLES,
  },
  '/download': {
    title: 'download_page.title',
    description: 'download_page.description',
    content: <DownloadPage />,
    styles: TEXT_STYLES,
  },
  '/data': {
    title: 'data_page.title',
    description: 'data_page.description',
    content: <DataPage />,
    styles: TEXT_STYLES,
  },
  '/privacy': {
    title: 'privacy_policy_page.title',
    description: 'privacy_policy_page.meta.description',
    content: <PrivacyPage />,
    styles: TEXT_STYLES,
    scripts: ['legal/privacy.ts'],
  },
  '/terms': {
    title: 'terms_page.title',
    description: 'terms_page.meta.description',
    content: <TermsPage />,
    styles: TEXT_STYLES,
    scripts: ['legal/terms.ts'],
  },
  '/embed': {
    title: 'embed_gallery.title',
    description: 'embed_gallery.description',
    content: <EmbedPage />,
    styles: TEXT_STYLES,
    scripts: ['embed/example.ts'],
  },
};

/**
 * Builds the entry of a module's page, where `slug` picks the scripts and the description and
 * `section` the title. For `board` and `board_page` that gives `demos/board.ts` and
 * `board_page.title`. `PAGES` calls this while the module loads, which works because function
 * declarations are hoisted; an arrow function in a `const` would fail there.
 */
function modulePage(slug: string, section: string): SitePage {
  return {
    title: `${section}.title`,
    description: `current_features.details.${slug}`,
    content: <ModulePage slug={slug} section={section} />,
    scripts: [`demos/${slug}.ts`, 'demos/liveModule.ts'],
    styles: ['styles/modules.css', 'styles/demos.css'],
  };
}

/** Writes the page of an address. */
export function renderPage(path: SitePath): string {
  if (path === '/privacy-policy') return writeRedirect('/privacy');
  // Both early returns have to come before the lookup, as they narrow `path` to the keys of
  // `PAGES`.
  if (isBlogPath(path)) return renderBlogPage(path);
  const { title, description = title, content, scripts = [], styles } = PAGES[path];
  return writeDocument({
    path,
    head: renderToStaticMarkup(
      <>
        <Text as="title" k={title} />
        <Text as="meta" name="description" attr="content" k={description} />
        <Text as="meta" property="og:title" attr="content" k={title} />
        <Text as="meta" property="og:description" attr="content" k={description} />
      </>,
    ),
    content: renderToStaticMarkup(content),
    styles,
    scripts: ['runtime/i18n-static.ts', 'runtime/siteHeader.ts', ...scripts],
  });
}

const isBlogPath = (path: SitePath): path is BlogPath => path.startsWith('/blog');

/**
 * Reads language and topic from the address alone: `/blog/en/card` gives `en` and `card`, while
 * `/blog` gives `zh-CN` and `blog`.
 */
function renderBlogPage(path: BlogPath): string {
  const lang = path.startsWith('/blog/en') ? 'en' : 'zh-CN';
  // The cast is unchecked, so a new topic has to be added to this pattern as well as to
  // `BlogTopic`. Until then its address shows the general blog page.
  const topic = (/card|agent/.exec(path)?.[0] ?? 'blog') as BlogTopic;
  // The general page has no segment of its own: `card` leads to `/blog/card` and `/blog/en/card`,
  // `blog` to `/blog` and `/blog/en`.
  const place = topic === 'blog' ? '' : `/${topic}`;
  const texts = BLOG_TEXTS[lang];
  return writeDocument({
    path,
    lang,
    blogPaths: { 'zh-CN': `/blog${place}`, en: `/blog/en${place}` },
    head: renderToStaticMarkup(
      <>
        <title>{`${topic === 'blog' ? texts.title : texts[topic]} · Tavrin`}</title>
        <meta
          name="description"
          content={topic === 'blog' ? texts.description : texts[`${topic}Text`]}
        />
        <link rel="alternate" type="application/rss+xml" title="Tavrin" href="/blog/rss.xml" />
      </>,
    ),
    content: renderToStaticMarkup(<BlogPage topic={topic} lang={lang} />),
    scripts: ['runtime/siteHeader.ts'],
    styles: TEXT_STYLES,
  });
}
