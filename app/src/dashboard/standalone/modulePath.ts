/** The modules that have a page of their own. */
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

/** The module at an address, and whether it is embedded in another site. Null for other addresses. */
export function readModulePath(path: string): { feature: Feature; embedded: boolean } | null {
  const [, embed, own] = /^(\/embed)?(\/.+?)(?:\.html)?\/?$/.exec(path) ?? [];
  // A single card of the board has an address too.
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
