import type { CSSProperties } from 'react';
import type { CalendarDay } from './monthGrid';

/** One column a day and at most a week in a row. The days beside them lie out of sight, where they move no other. */
export function getStripStyle(days: readonly CalendarDay[]): CSSProperties {
  const beside = days.filter(({ isBeside }) => isBeside).length;
  const columns = Math.min(days.length - beside, 7);
  return {
    gridTemplateColumns: `repeat(${columns + beside}, minmax(0, 1fr))`,
    marginInline: `${(-50 * beside) / columns}%`,
  };
}
