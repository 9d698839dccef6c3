/** The modules that can have a page to themselves. */
const FEATURES = [
  'brain-dump',
  'calendar',
  'board',
  'energy-menu',
  'breath-orb',
  'hormone-radar',
  'focus-clock',
] as const;

export type Feature = (typeof FEATURES)[number];

export const modulePath = (feature: Feature): string => `/${SHORT_NAMES[feature] ?? feature}`;

/** What a module's address shows, and whether in another site's page; null for all other addresses. */
export function readModulePath(path: string): { feature: Feature; embedded: boolean } | null {
  const [, embed, own] = /^(\/embed)?(\/.+?)(?:\.html)?\/?$/.exec(path) ?? [];
  // A card has an address of its own on the board.
  const route = own?.replace(/^\/board\/[^/]+$/, '/board');
  const feature = FEATURES.find((feature) => modulePath(feature) === route);
  return feature ? { feature, embedded: embed !== undefined } : null;
}

const SHORT_NAMES: Partial<Record<Feature, string>> = {
  'breath-orb': 'breath',
  'focus-clock': 'clock',
  'energy-menu': 'menu',
  'hormone-radar': 'radar',
};
