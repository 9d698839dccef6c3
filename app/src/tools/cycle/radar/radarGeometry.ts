export const RADAR_VIEW_BOX = '155 5 390 355';
export const RADAR_CENTER = [350, 183] as const;

/** A point on a circle around the centre. Angle 0 is on the right, and angles grow clockwise. */
export function radarPoint(radius: number, angle: number): [x: number, y: number] {
  const [x, y] = RADAR_CENTER;
  const turn = (angle * Math.PI) / 180;
  return [x + radius * Math.cos(turn), y + radius * Math.sin(turn)];
}

/** The path of an arc, clockwise from `start` to `end`. */
export function radarArcPath(radius: number, start: number, end: number): string {
  const isLarge = end - start > 180 ? 1 : 0;
  const [from, to] = [start, end].map((angle) => radarPoint(radius, angle).join(' '));
  return `M${from} A${radius} ${radius} 0 ${isLarge} 1 ${to}`;
}
