import type { ReactElement } from 'react';
import { renderToStaticMarkup } from 'react-dom/server';
import { renderSiteShell } from '../src/content/siteShell/renderSiteShell';
import { escapeAttribute } from '../src/content/siteShell/siteTables';
import { settings } from '../src/services/settings';
import { AboutPage } from './pages/AboutPage';
import { DataPage } from './pages/DataPage';
import { DownloadPage } from './pages/DownloadPage';
import { EmbedPage } from './pages/EmbedPage';
import { PrivacyPage, TermsPage } from './pages/legalPages';
import { ModulePage } from './pages/ModulePage';
import { ProductPage } from './pages/ProductPage';
import type { SitePath } from './paths';
import { pickEnglish, Text } from './texts';

type SitePage = {
  /** The keys of its title and of what search engines say about it. */
  title: string;
  description?: string;
  content: ReactElement;
  /** What runs besides the scripts of all pages. */
  script?: string;
};

const PAGES: Record<SitePath, SitePage> = {
  '/product': {
    title: 'landing.title',
    description: 'landing.meta_description',
    content: <ProductPage />,
    script: 'demos/product.ts',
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
  },
  '/download': {
    title: 'download_page.title',
    description: 'download_page.description',
    content: <DownloadPage />,
  },
  '/data': {
    title: 'data_page.title',
    description: 'data_page.description',
    content: <DataPage />,
  },
  '/privacy': {
    title: 'privacy_policy_page.title',
    description: 'privacy_policy_page.meta.description',
    content: <PrivacyPage />,
    script: 'legal/privacy.ts',
  },
  '/terms': {
    title: 'terms_page.title',
    description: 'terms_page.meta.description',
    content: <TermsPage />,
    script: 'legal/terms.ts',
  },
  '/embed': {
    title: 'embed_gallery.title',
    description: 'embed_gallery.description',
    content: <EmbedPage />,
    script: 'embed/example.ts',
  },
};

function modulePage(slug: string, section: string): SitePage {
  return {
    title: `${section}.title`,
    description: `current_features.details.${slug}`,
    content: <ModulePage {...{ slug, section }} />,
    script: `demos/${slug}.ts`,
  };
}

export function renderPage(path: SitePath): string {
  const { title, description, content, script } = PAGES[path];
  const head = renderToStaticMarkup(
    <>
      <Text as="title" k={title} />
      {description && <Text as="meta" name="description" attr="content" k={description} />}
      <Text as="meta" property="og:title" attr="content" k={title} />
      {description && <Text as="meta" property="og:description" attr="content" k={description} />}
    </>,
  );
  const body = [
    renderSiteShell({ part: 'header', pathname: path }),
    renderToStaticMarkup(<main className="site-main">{content}</main>),
    renderSiteShell({ part: 'footer', pathname: path }),
  ].join('\n');
  const english = JSON.stringify(pickEnglish(head + body)).replaceAll('<', '\\u003c');
  const scripts = ['runtime/i18n-static.ts', 'runtime/siteHeader.ts', script].flatMap((file) =>
    file ? `<script type="module" src="/site/${file}"></script>` : [],
  );

  return `<!doctype html>
<html lang="zh-CN">
  <head>
    <!-- include storage/themeBeforePaint.js -->
    <meta charset="utf-8">
    <link rel="icon" href="/icon48.png">
    <link rel="canonical" href="${escapeAttribute(settings.publicOrigin + path)}">
    <meta name="viewport" content="width=device-width, initial-scale=1.0">
    ${head}
    <meta property="og:type" content="website">
    <meta name="theme-color" media="(prefers-color-scheme: light)" content="#fcfbf9">
    <meta name="theme-color" media="(prefers-color-scheme: dark)" content="#0F172A">
    <link rel="stylesheet" href="/site/site.css">
    ${scripts.join('\n    ')}
    <noscript><style>.hidden, .panel { display: block; visibility: visible; opacity: 1; } .panel { grid-area: auto; }</style></noscript>
  </head>
  <body>
${body}
    <script type="application/json" id="english-texts">${english}</script>
    <!-- include storage/textsBeforePaint.js -->
  </body>
</html>
`;
}
