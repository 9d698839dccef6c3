export type Season = keyof typeof SEASONS;

/** The parts of a cycle of 28 days: first day and length, and start and width on the ring in degrees. */
export const SEASONS = {
  winter: { firstDay: 1, days: 5, start: 0, width: 64, color: '#f43f5e' },
  spring: { firstDay: 6, days: 7, start: 64, width: 90, color: '#10b981' },
  summer: { firstDay: 13, days: 4, start: 154, width: 51, color: '#eab308' },
  autumn: { firstDay: 17, days: 12, start: 205, width: 155, color: '#6366f1' },
};

const cycleDayOf = (day: number) => ((day - 1) % 28) + 1;

export function getSeason(day: number): Season {
  const cycleDay = cycleDayOf(day);
  if (cycleDay <= 5) return 'winter';
  if (cycleDay <= 12) return 'spring';
  return cycleDay <= 16 ? 'summer' : 'autumn';
}

/** The angle of the middle of a day on the ring. */
export function getAngle(day: number): number {
  const { firstDay, days, start, width } = SEASONS[getSeason(day)];
  return start + ((cycleDayOf(day) - firstDay + 0.5) / days) * width;
}
