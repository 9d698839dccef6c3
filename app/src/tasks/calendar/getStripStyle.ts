import type { CSSProperties } from 'react';
import type { CalendarDay } from './monthGrid';

/**
 * The columns of a grid of days: one for each day, and at most a week in a row. The days beside the
 * visible ones lie outside of the view, without moving the others.
 */
export function getStripStyle(days: readonly CalendarDay[]): CSSProperties {
  const beside = days.filter(({ isBeside }) => isBeside).length;
  const columns = Math.min(days.length - beside, 7);
  return {
    gridTemplateColumns: `repeat(${columns + beside}, minmax(0, 1fr))`,
    marginInline: `${(-50 * beside) / columns}%`,
  };
}
