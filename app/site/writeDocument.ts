import { renderSiteShell } from '../src/content/siteShell/renderSiteShell';
import { escapeAttribute, type SiteLanguage } from '../src/content/siteShell/siteTables';
import { settings } from '../src/services/settings';
import { pickEnglish } from './texts';

type SiteDocument = {
  path: string;
  lang?: SiteLanguage;
  /** The addresses of the page in both languages, if each has one of its own. */
  blogPaths?: Record<SiteLanguage, string>;
  head: string;
  content: string;
  /** Files below `app/site`. The first styles are those that all pages share. */
  scripts: readonly string[];
  styles: readonly string[];
};

/** Writes a page of the site, with the header and footer that all of them share. */
export function writeDocument(page: SiteDocument): string {
  const { path, lang = 'zh-CN', blogPaths, head, content, scripts, styles } = page;
  const shell = (part: 'header' | 'footer') => {
    const languages = blogPaths && {
      blog: true,
      zhUrl: blogPaths['zh-CN'],
      enUrl: blogPaths.en,
    };
    const markup = renderSiteShell({ part, lang, pathname: path, ...languages });
    // The header links to the public site by its full address. These pages are part of it.
    return markup
      .replaceAll(`href="${settings.publicOrigin}/`, 'href="/')
      .replaceAll(`src="${settings.publicOrigin}/`, 'src="/');
  };
  const body = `${shell('header')}\n<main class="site-main">${content}</main>\n${shell('footer')}`;
  const english = JSON.stringify(pickEnglish(head + body)).replaceAll('<', '\\u003c');
  return `<!doctype html>
<html lang="${lang}">
  <head>
    <!-- include storage/themeBeforePaint.js -->${blogPaths ? '' : '\n    <!-- include storage/languageBeforePaint.js -->'}
    <meta charset="utf-8">
    <link rel="icon" href="/icon48.png">
    <link rel="canonical" href="${escapeAttribute(settings.publicOrigin + path)}">
    <meta name="viewport" content="width=device-width, initial-scale=1.0">
    ${head}
    <meta property="og:type" content="website">
    <meta name="theme-color" media="(prefers-color-scheme: light)" content="#fcfbf9">
    <meta name="theme-color" media="(prefers-color-scheme: dark)" content="#0F172A">
    ${['site.css', ...styles].map((file) => `<link rel="stylesheet" href="/site/${file}">`).join('\n    ')}
    ${scripts.map((file) => `<script type="module" src="/site/${file}"></script>`).join('\n    ')}
    <noscript><style>${WITHOUT_SCRIPTS}</style></noscript>
  </head>
  <body>
${body}${
  blogPaths
    ? ''
    : `
    <script type="application/json" id="english-texts">${english}</script>
    <!-- include storage/textsBeforePaint.js -->`
}
  </body>
</html>
`;
}

/** Without scripts, all panels show, nothing covers text, and controls that need scripts are hidden. */
const WITHOUT_SCRIPTS = `
      [data-dimension-panel], .panel { display: block !important; visibility: visible !important; opacity: 1 !important; }
      .panel { grid-area: auto !important; margin-bottom: 32px; }
      .toc-nav { position: static !important; flex-wrap: wrap !important; width: fit-content; margin-top: 40px !important; translate: none !important; }
      .site-language:has(button), .tabs, .dice, .live, .sample form, .embedded, #module, [for=module], #copy { display: none !important; }
    `;

/** Writes a page for an old address that leads to the present one. */
export function writeRedirect(path: string): string {
  return `<!doctype html>
<html lang="en">
  <head>
    <meta charset="utf-8">
    <title>Redirecting to Privacy Policy...</title>
    <link rel="canonical" href="${escapeAttribute(settings.publicOrigin + path)}">
    <meta http-equiv="refresh" content="0; url=${path}">
    <script>location.replace('${path}' + location.search + location.hash);</script>
  </head>
  <body>
    <p>Redirecting to the latest <a href="${path}">Privacy Policy</a>...</p>
  </body>
</html>
`;
}
