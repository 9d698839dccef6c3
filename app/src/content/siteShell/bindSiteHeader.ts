const WIDE = '(min-width: 960px)';

/**
 * Makes the header's menus open one at a time, and close on Escape or a press elsewhere. Returns the
 * function that ends this, or nothing if there is no header or it is already bound.
 */
export function bindSiteHeader(
  header = document.querySelector<HTMLElement>('[data-site-header]'),
): (() => void) | undefined {
  if (!header || header.dataset.bound) return;
  header.dataset.bound = 'true';
  const binding = new AbortController();
  const { signal } = binding;

  const openMenus = () => [...header.querySelectorAll<HTMLDetailsElement>('details[open]')];
  const close = (menus: HTMLDetailsElement[]) => {
    for (const menu of menus) menu.open = false;
  };

  header.addEventListener(
    'click',
    ({ target }) => {
      if (!(target instanceof Element)) return;
      if (target.closest('a')) return close(openMenus());
      const group = target.closest('summary')?.closest<HTMLDetailsElement>('.site-nav-group');
      // The browser is about to open the pressed menu, so the others close.
      if (group && !group.open) close(openMenus().filter((menu) => !menu.contains(group)));
    },
    { signal },
  );
  document.addEventListener(
    'click',
    ({ target }) => {
      if (target instanceof Node && !header.contains(target)) close(openMenus());
    },
    { signal },
  );
  document.addEventListener(
    'keydown',
    ({ key }) => {
      const menus = key === 'Escape' ? openMenus() : [];
      close(menus);
      menus[0]?.querySelector('summary')?.focus();
    },
    { signal },
  );
  matchMedia(WIDE).addEventListener('change', () => close(openMenus()), { signal });

  const update = () => followPage(header);
  update();
  window.addEventListener('i18nReady', update, { signal });
  window.addEventListener('languageChanged', update, { signal });

  return () => {
    binding.abort();
    delete header.dataset.bound;
  };
}

/**
 * Marks the current language and page in the header, and makes the link to the blog lead to the page in
 * this language.
 */
function followPage(header: HTMLElement) {
  const language = document.documentElement.lang.startsWith('en') ? 'en' : 'zh-CN';
  for (const control of header.querySelectorAll<HTMLElement>('[data-i18n-lang]')) {
    control.setAttribute('aria-pressed', String(control.dataset.i18nLang === language));
  }
  const here = location.pathname.replace(/\.html$/, '').replace(/\/$/, '');
  for (const link of header.querySelectorAll<HTMLAnchorElement>('[data-site-link]')) {
    const key = link.dataset.siteLink ?? '';
    if (key in BLOG) link.href = `/blog${language === 'en' ? '/en' : ''}${BLOG[key]}`;
    const { hash, pathname } = new URL(link.href);
    if (!hash && pathname.replace(/\/$/, '') === here) link.setAttribute('aria-current', 'page');
    else link.removeAttribute('aria-current');
  }
}

const BLOG: Record<string, string> = { blog: '', card: '/card', agent: '/agent' };
