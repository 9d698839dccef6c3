export const HOUR_PX = 64;

export function toPx(minute: number): number {
  return (minute * HOUR_PX) / 60;
}

/** The minute, rounded to a quarter of an hour, at a height in px within the day. */
export function getSlotAt(y: number): number {
  const minute = Math.round((y / HOUR_PX) * 4) * 15;
  return Math.min(Math.max(minute, 0), 24 * 60 - 15);
}

export function formatMinute(minute: number): string {
  return [Math.floor(minute / 60), minute % 60]
    .map((part) => String(part).padStart(2, '0'))
    .join(':');
}
