/** The addresses of the web site's own pages. Each page is a file with that name and `.html`. */
export const SITE_PATHS = [
  '/product',
  '/product/board',
  '/product/brain-dump',
  '/product/breath-orb',
  '/product/calendar',
  '/product/energy-menu',
  '/product/focus-clock',
  '/product/hormone-radar',
  '/product/reframer',
  '/about',
  '/download',
  '/data',
  '/privacy',
  '/terms',
  '/privacy-policy',
  '/embed',
  '/blog',
  '/blog/card',
  '/blog/agent',
  '/blog/en',
  '/blog/en/card',
  '/blog/en/agent',
] as const;

export type SitePath = (typeof SITE_PATHS)[number];

/** The page at an address, which may also end in `.html` or a slash. */
export function readSitePath(address: string): SitePath | undefined {
  const bare = address.replace(/\.html$|\/$/, '');
  return SITE_PATHS.find((path) => path === bare);
}
