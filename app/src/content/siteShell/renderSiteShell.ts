/*
 * Builds the site's header or footer as an HTML string from the tables of labels, modules and
 * links. The inner functions share the language, labels and base address of one call, and keep
 * nothing between calls. A menu is put together from groups and a group from links, where each
 * link looks up its own address, label and whether it is the current page. The data attributes in
 * the result are what `bindSiteHeader` and `SiteShell` later search for.
 */
import { settings } from '../../services/settings';
import {
  escapeAttribute,
  SITE_LINKS,
  SITE_PRODUCTS,
  SITE_SHELL_LABELS,
  type SiteLabel,
  type SiteLanguage,
} from './siteTables';

type ShellOptions = {
  part?: 'header' | 'footer';
  /**
   * Only exactly `en` gives English. A tag such as `en-US` gives Chinese, so callers have to
   * shorten it first.
   */
  lang?: string;
  /**
   * Whether this is the header of the blog. The blog may have another address and has a page for each
   * language, so both are reached by links.
   */
  blog?: boolean;
  /**
   * The path of the page being shown, used to mark the link that leads to it.
   */
  pathname?: string;
  /**
   * Like `enUrl`, this is used only when `blog` is set.
   */
  zhUrl?: string;
  enUrl?: string;
};

/**
 * The order here is the order in the menu. `navigation` places the first group before the link to
 * the blog and the others after it.
 */
const GROUPS = {
  product: SITE_PRODUCTS.map(({ key }) => key),
  download: ['mac', 'extension', 'pwa'],
  resources: ['data', 'embed', 'card', 'strategies', 'changelog'],
} as const;

const FOOTER = ['about', 'data', 'feedback', 'contact', 'privacy', 'terms'] as const;

/**
 * Ids of places on the download page, so `mac` leads to `/download#mac-features-heading`.
 */
const ANCHORS: Record<string, string> = {
  mac: 'mac-features-heading',
  extension: 'extension-heading',
  pwa: 'pwa-heading',
};

/** Renders the header or the footer that all pages of the web site share. */
export function renderSiteShell({
  part = 'header',
  lang = 'zh-CN',
  blog = false,
  pathname = '/product',
  zhUrl = '/blog/',
  enUrl = '/blog/en/',
}: ShellOptions = {}): string {
  const language: SiteLanguage = lang === 'en' ? 'en' : 'zh-CN';
  const labels = SITE_SHELL_LABELS[language];
  // The blog may be at another address, so its links to the site need the full origin. Elsewhere
  // they stay relative.
  const base = blog ? settings.publicOrigin : '';

  return part === 'footer' ? footer() : header();

  function header(): string {
    const name = `aria-label="${labels.navigation}" data-i18n-attr="aria-label" data-i18n="site_shell.navigation"`;
    return `<header class="site-header focus-hide" data-site-header>
  <div class="site-nav-inner">
    <a class="site-brand" href="${escapeAttribute(`${base}/product`)}"><img src="${escapeAttribute(`${base}/assets/icon_TAVRIN.png`)}" width="32" height="32" alt=""><span>Tavrin</span></a>
    <nav class="site-desktop" ${name}>${navigation(false)}</nav>
    <div class="site-actions">
      ${languageControl()}
      ${link('web', 'site-web-entry')}
      <details class="site-mobile">
        <summary aria-label="${labels.menu}" data-i18n-attr="aria-label" data-i18n="site_shell.menu">${MENU_ICONS}</summary>
        <nav class="site-mobile-panel" ${name}>${navigation(true)}${link('web', 'site-web-entry')}</nav>
      </details>
    </div>
  </div>
</header>`;
  }

  function footer(): string {
    return `<footer class="site-footer" data-site-footer>
  <div class="site-footer-inner">
    <p>Tavrin · ${new Date().getFullYear()}</p>
    <nav aria-label="${labels.footer}" data-i18n-attr="aria-label" data-i18n="site_shell.footer">${FOOTER.map((key) => link(key)).join('')}</nav>
  </div>
</footer>`;
  }

  // Gives Product, Blog, Download and Resources in this order, for both the wide and the compact
  // menu.
  function navigation(isCompact: boolean): string {
    const [products, ...others] = Object.entries(GROUPS).map(([key, keys]) =>
      group(key as SiteLabel, keys, isCompact),
    );
    return [products, link('blog'), ...others].join('');
  }

  function group(key: SiteLabel, keys: readonly string[], isCompact: boolean): string {
    const [look, body] = isCompact
      ? ['site-nav-group site-nav-group-mobile', 'site-group-links']
      : ['site-nav-group', 'site-dropdown'];
    const links = keys.map((key) => link(key)).join('');
    return `<details class="${look}" data-site-group="${key}"><summary>${label(key)}${CHEVRON}</summary><div class="${body}">${links}</div></details>`;
  }

  function languageControl(): string {
    const buttons = LANGUAGES.map(({ tag, text }) => {
      // The site changes its language in place, so it gets buttons. In the blog, each language is
      // a page of its own.
      if (!blog) {
        return `<button type="button" data-i18n-lang="${tag}" aria-pressed="${tag === language}">${text}</button>`;
      }
      const current = tag === language ? ' aria-current="true"' : '';
      const url = escapeAttribute(tag === 'en' ? enUrl : zhUrl);
      return `<a href="${url}" lang="${tag}" hreflang="${tag}"${current}>${text}</a>`;
    });
    return `<div class="site-language">${buttons.join('')}</div>`;
  }

  // Gives an empty string when the settings have no address for the key, so the entry disappears
  // from its menu without leaving a gap.
  function link(key: string, look?: string): string {
    const address = addressOf(key);
    if (!address) return '';
    const isForm = key === 'wishlist' || key === 'feedback';
    // Parts that don't apply are `undefined` or `false` here and are filtered out before joining.
    const attributes = [
      look && `class="${look}"`,
      `href="${escapeAttribute(address)}"`,
      `data-site-link="${key}"`,
      isCurrent(key, address) && 'aria-current="page"',
      isForm && 'target="_blank" rel="noopener noreferrer"',
    ];
    return `<a ${attributes.filter(Boolean).join(' ')}>${label(key)}</a>`;
  }

  // A key that is not a module needs an entry in `SITE_SHELL_LABELS`, as the cast hides a missing
  // one from the type check.
  function label(key: string): string {
    if (key === 'rss') return 'RSS';
    const product = SITE_PRODUCTS.find((product) => product.key === key);
    return product
      ? `<span data-i18n="landing.features.cards.${key}.title">${product[language]}</span>`
      : `<span data-i18n="site_shell.${key}">${escapeAttribute(labels[key as SiteLabel])}</span>`;
  }

  // The order of the checks matters. `sos` and `noise` also have a slug, so they must be caught
  // before the other modules. A key in `SITE_LINKS` returns even when its address is not set;
  // otherwise it would reach the default and become a path such as `/strategies`.
  function addressOf(key: string): string | undefined {
    const product = SITE_PRODUCTS.find((product) => product.key === key);
    if (key === 'sos' || key === 'noise') return `${base}/product#module-${key}`;
    if (product) return `${base}/product/${product.slug}`;
    if (key in SITE_LINKS) return SITE_LINKS[key];
    if (key in ANCHORS) return `${base}/download#${ANCHORS[key]}`;
    const blogRoot = language === 'en' ? '/blog/en' : '/blog';
    switch (key) {
      case 'web':
        return `${base}/`;
      case 'blog':
        return blogRoot;
      case 'card':
      case 'agent':
        return blog ? blogRoot : `${blogRoot}/${key}`;
      case 'rss':
        return '/blog/rss.xml';
      case 'sitemap':
        return '/blog/sitemap-index.xml';
      default:
        return `${base}/${key}`;
    }
  }

  // Links to other sites and to a place within a page are never current. Otherwise all the links
  // into `/product` would be marked at once there.
  function isCurrent(key: string, address: string): boolean {
    if (key in SITE_LINKS || address.includes('#')) return false;
    const path = withoutSlash(pathname);
    // The blog's start page counts as current in either language.
    if (key === 'blog') return path === '/blog' || path === '/blog/en';
    // The origin only completes relative addresses, since `URL` needs a full one. Just the paths
    // are compared, so `/about` and the full address used in the blog give the same result.
    return path === withoutSlash(new URL(address, settings.publicOrigin).pathname);
  }
}

/**
 * Turns `/` into an empty string, which still matches because both sides of a comparison pass
 * through here.
 */
const withoutSlash = (path: string) => path.replace(/\/$/, '');

const LANGUAGES = [
  { tag: 'zh-CN', text: 'CN' },
  { tag: 'en', text: 'EN' },
];

const icon = (look: string, path: string) =>
  `<svg class="${look}" viewBox="0 0 24 24" aria-hidden="true"><path d="${path}"/></svg>`;
const CHEVRON = icon('site-chevron', 'm6 9 6 6 6-6');
const MENU_ICONS =
  icon('site-menu-open', 'M4 7h16M4 12h16M4 17h16') +
  icon('site-menu-close', 'M6 6l12 12M18 6 6 18');
