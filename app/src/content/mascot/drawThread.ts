const SEGMENTS = 64;

/** Draws a twisted thread in all colours of the rainbow that sways from side to side. */
export function drawThread(): string {
  const numbers = Array.from({ length: SEGMENTS }, (_, i) => i);
  const gradients = numbers.map((i) => {
    const [x1, y1] = findPoint(i, 0);
    const [x2, y2] = findPoint(i + 1, 0);
    return `<linearGradient id="thread-1-${i}" gradientUnits="userSpaceOnUse" x1="${x1}" y1="${y1}" x2="${x2}" y2="${y2}"><stop stop-color="${getColor(i)}"/><stop offset="1" stop-color="${getColor(i + 1)}"/></linearGradient>`;
  });
  const segments = numbers.map((i) => {
    const width = 6.2 + Math.sin((i / SEGMENTS) * Math.PI);
    return drawSwaying(`stroke="url(#thread-1-${i})" stroke-width="${width}"`, (lean) =>
      drawSegment(i, lean),
    );
  });
  const twist = drawSwaying('class="rainbow-highlight" stroke="#fff" stroke-width="2"', (lean) =>
    numbers.map((i) => drawTwist(i + 0.5, lean)).join(''),
  );
  return `<g class="rainbow-path"><defs>${gradients.join('')}</defs><g class="rainbow-base">${segments.join('')}</g>${twist}</g>`;
}

function drawSwaying(look: string, drawShape: (lean: number) => string): string {
  const [rest, over, back] = [0, 1, -1].map(drawShape);
  const spline = '.42 0 .58 1';
  return `<path ${look} d="${rest}"><animate attributeName="d" dur="6.4s" repeatCount="indefinite" calcMode="spline" keyTimes="0;.25;.5;.75;1" keySplines="${[spline, spline, spline, spline].join(';')}" values="${[rest, over, rest, back, rest].join(';')}"/></path>`;
}

function drawSegment(i: number, lean: number): string {
  const [x1, y1] = findPoint(i, lean);
  const [x2, y2] = findPoint(i + 1, lean);
  const [dx1, dy1] = findDirection(i, lean);
  const [dx2, dy2] = findDirection(i + 1, lean);
  const curve = [x1 + dx1 / 3, y1 + dy1 / 3, x2 - dx2 / 3, y2 - dy2 / 3, x2, y2];
  return `M${write([x1, y1])}C${write(curve)}`;
}

/** One of the many short strokes across the thread that make it look spun. */
function drawTwist(at: number, lean: number): string {
  const [x, y] = findPoint(at, lean);
  const [dx, dy] = findDirection(at, lean);
  const length = Math.hypot(dx, dy) / 2;
  const [across, along] = [(dx - dy) / length, (dx + dy) / length];
  return `M${write([x - across, y - along])}L${write([x + across, y + along])}`;
}

/** The points that pull the thread into shape: it bends towards each in turn and touches none. */
const PULLS = [
  [179, 251],
  [226, 215],
  [262, 138],
  [221, 68],
  [142, 48],
  [77, 83],
  [47, 156],
  [67, 233],
  [144, 257],
  [214, 220],
  [230, 134],
  [187, 80],
  [131, 96],
  [156, 160],
  [253, 30],
] as const;

/** The place after so many segments, with the thread at rest (0) or leaning over (1, -1). */
function findPoint(segments: number, lean: number) {
  const at = 1 + (segments / SEGMENTS) * (PULLS.length - 3);
  let x = 0;
  let y = 0;
  PULLS.forEach((pull, i) => {
    const strength = getStrength(Math.abs(at - i));
    x += pull[0] * strength;
    y += pull[1] * strength;
  });
  return [x + lean * 0.03 * (250 - y), y + lean * 0.02 * (x - 150)] as const;
}

/** A cubic B-spline's weight of a point at this distance. */
function getStrength(distance: number): number {
  if (distance < 1) return (4 - 6 * distance ** 2 + 3 * distance ** 3) / 6;
  return Math.max(0, 2 - distance) ** 3 / 6;
}

function findDirection(segments: number, lean: number) {
  const [x1, y1] = findPoint(segments - 0.5, lean);
  const [x2, y2] = findPoint(segments + 0.5, lean);
  return [x2 - x1, y2 - y1] as const;
}

/** Once around the colour circle, lightest where the eye expects it: at yellow. */
function getColor(i: number): string {
  const hue = 5 + (i / SEGMENTS) * 300;
  const lightness = 0.78 + 0.07 * Math.cos(((hue - 95) * Math.PI) / 180);
  return `oklch(${lightness} 0.12 ${hue})`;
}

function write(numbers: number[]): string {
  return numbers.map((number) => number.toFixed(1)).join(' ');
}
