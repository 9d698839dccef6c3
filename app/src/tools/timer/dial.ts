const TWELVE_HOURS_MS = 12 * 60 * 60_000;
const CENTER = 100;

/** Clockwise from twelve o'clock; half a degree is a minute. */
export function getDialAngle(time: Date): number {
  return ((time.getHours() % 12) * 60 + time.getMinutes() + time.getSeconds() / 60) / 2;
}

export function getDialPoint(radius: number, angle: number): [x: number, y: number] {
  const turn = ((angle - 90) * Math.PI) / 180;
  return [CENTER + radius * Math.cos(turn), CENTER + radius * Math.sin(turn)];
}

/** The way from now to the end: nothing, a slice, or all of the face. */
export function getDialSector(now: Date, end: Date | null, radius: number): 'full' | string | null {
  const span = end ? end.getTime() - now.getTime() : 0;
  if (span >= TWELVE_HOURS_MS - 1000) return 'full';
  const [from, to] = [getDialAngle(now), getDialAngle(end ?? now)];
  const angle = (to - from + 360) % 360;
  if (span <= 0 || angle <= 0.01) return null;
  const arc = `A ${radius} ${radius} 0 ${angle > 180 ? 1 : 0} 1`;
  return `M ${CENTER} ${CENTER} L ${getDialPoint(radius, from)} ${arc} ${getDialPoint(radius, to)} Z`;
}

/**
 * The minutes from now to where the pointer is. Whatever lies behind is ahead by way of twelve
 * hours, but who pulls the end back a little too far means now.
 */
export function getDialMinutes(pointer: number, now: number, isDragging: boolean): number {
  const ahead = (pointer - now + 720) % 360;
  return isDragging && ahead > 340 ? 0 : Math.round(ahead * 2);
}
