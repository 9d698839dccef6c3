import { RADAR_CENTER } from './radarGeometry';

/** What the user can set for the day, each from 0 (bad) to 2 (good). */
export type LevelKind = 'sleep' | 'mood';
export type Level = 0 | 1 | 2;

export const LEVELS = {
  sleep: {
    name: 'cycleTracker.radar.sleep',
    values: [
      'cycleTracker.radar.sleepLow',
      'cycleTracker.radar.sleepMid',
      'cycleTracker.radar.sleepHigh',
    ],
  },
  mood: {
    name: 'cycleTracker.radar.mood',
    values: [
      'cycleTracker.radar.moodLow',
      'cycleTracker.radar.moodMid',
      'cycleTracker.radar.moodHigh',
    ],
  },
} as const;

/** The first and last angle of each slider on the radar's outer circle. */
export const RADAR_SLIDER_ARCS = { sleep: [-82, 22], mood: [38, 142] } as const;

/** The level on a slider that lies nearest to a point of the chart. */
export function getLevelAt(kind: LevelKind, { x, y }: { x: number; y: number }): Level {
  const [first, last] = RADAR_SLIDER_ARCS[kind];
  const [centerX, centerY] = RADAR_CENTER;
  const angle = (Math.atan2(y - centerY, x - centerX) * 180) / Math.PI;
  const turns = Math.round(((first + last) / 2 - angle) / 360);
  return clampLevel(Math.round(((angle + 360 * turns - first) / (last - first)) * 2));
}

export function clampLevel(level: number): Level {
  if (level <= 0) return 0;
  return level >= 2 ? 2 : 1;
}
