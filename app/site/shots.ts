type Shot = {
  path: string;
  width: number;
  height: number;
  /** The element that the picture shows. Without one, it shows the top left corner of the page. */
  part?: string;
  /** How many pixels around that element the picture shows as well. */
  around?: number;
};

/** The pictures of the application on the site: the page each one shows, and its size on the site. */
export const SHOTS = {
  dashboard: { path: '/', width: 1000, height: 500, part: 'body' },
  'focus-clock': { path: '/embed/clock', width: 440, height: 440 },
  calendar: { path: '/embed/calendar', width: 760, height: 560 },
  board: { path: '/', width: 848, height: 560, part: '[data-dashboard-card=pasteboard]' },
  'energy-menu': { path: '/embed/menu', width: 560, height: 520 },
  'hormone-radar': { path: '/embed/radar', width: 460, height: 560 },
  reframer: { path: '/', width: 680, height: 160, part: 'header', around: 28 },
  'breath-orb': { path: '/embed/breath', width: 440, height: 400 },
} satisfies Record<string, Shot>;

export type ShotName = keyof typeof SHOTS;

export const SHOT_THEMES = ['light', 'dark'] as const;
export const SHOT_LANGUAGES = ['zh-CN', 'en'] as const;
