const TWELVE_HOURS_MS = 12 * 60 * 60_000;
const CENTER = 100;

/** The angle of a time, clockwise from twelve o'clock. A minute is half a degree. */
export function getDialAngle(time: Date): number {
  return ((time.getHours() % 12) * 60 + time.getMinutes() + time.getSeconds() / 60) / 2;
}

export function getDialPoint(radius: number, angle: number): [x: number, y: number] {
  const turn = ((angle - 90) * Math.PI) / 180;
  return [CENTER + radius * Math.cos(turn), CENTER + radius * Math.sin(turn)];
}

/** The part of the face from now to the end: null, the path of a slice, or the full face. */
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
 * The minutes from now to the time that the pointer shows. A time behind the present one counts as
 * almost twelve hours ahead, except for a drag that went a little too far back, which means now.
 */
export function getDialMinutes(pointer: number, now: number, isDragging: boolean): number {
  const ahead = (pointer - now + 720) % 360;
  return isDragging && ahead > 340 ? 0 : Math.round(ahead * 2);
}
