const SEGMENTS = 64;

/**
 * A point where two segments of the thread meet, and its direction there: a third of the next segment.
 */
type Joint = { x: number; y: number; dx: number; dy: number };

/**
 * Draws the mascot's body: a twisted thread in the colours of the rainbow that sways from side to side.
 */
export function drawThread(): string {
  const rest = Array.from({ length: SEGMENTS + 1 }, (_, i) => findJoint(i));
  const poses = [rest, lean(rest, 1), lean(rest, -1)];
  const shapes = poses.map(drawSegments);
  let gradients = '';
  let segments = '';
  rest.slice(1).forEach((end, i) => {
    const start = rest[i] ?? end;
    gradients += `<linearGradient id="thread-1-${i}" gradientUnits="userSpaceOnUse" x1="${start.x}" y1="${start.y}" x2="${end.x}" y2="${end.y}"><stop stop-color="${getColor(i)}"/><stop offset="1" stop-color="${getColor(i + 1)}"/></linearGradient>`;
    const width = 6.2 + Math.sin((i / SEGMENTS) * Math.PI);
    segments += drawSwaying(
      `stroke="url(#thread-1-${i})" stroke-width="${width}"`,
      shapes.map((pose) => pose[i]),
    );
  });
  const twist = drawSwaying(
    'class="rainbow-highlight" stroke="#fff" stroke-width="2"',
    poses.map(drawTwist),
  );
  return `<g class="rainbow-path"><defs>${gradients}</defs><g class="rainbow-base">${segments}</g>${twist}</g>`;
}

function drawSwaying(look: string, [rest, over, back]: (string | undefined)[]): string {
  const spline = '.42 0 .58 1';
  return `<path ${look} d="${rest}"><animate attributeName="d" dur="6.4s" repeatCount="indefinite" calcMode="spline" keyTimes="0;.25;.5;.75;1" keySplines="${[spline, spline, spline, spline].join(';')}" values="${[rest, over, rest, back, rest].join(';')}"/></path>`;
}

function drawSegments(joints: readonly Joint[]): string[] {
  return joints.slice(1).map((end, i) => {
    const start = joints[i] ?? end;
    return `M${write(start.x, start.y)}C${write(start.x + start.dx, start.y + start.dy, end.x - end.dx, end.y - end.dy, end.x, end.y)}`;
  });
}

/** Draws short strokes across the thread, which make it look twisted. */
function drawTwist(joints: readonly Joint[]): string {
  const strokes = joints.slice(1, -1).map(({ x, y, dx, dy }) => {
    const length = Math.hypot(dx, dy) / 2;
    const [right, down] = [(dx - dy) / length, (dx + dy) / length];
    return `M${write(x - right, y - down)}L${write(x + right, y + down)}`;
  });
  return strokes.join('');
}

function lean(joints: readonly Joint[], side: 1 | -1): Joint[] {
  const [right, down] = [side * 0.03, side * 0.02];
  return joints.map(({ x, y, dx, dy }) => ({
    x: x + right * (250 - y),
    y: y + down * (x - 150),
    dx: dx - right * dy,
    dy: dy + down * dx,
  }));
}

function findJoint(i: number): Joint {
  const [x, y] = findPoint(i);
  const [x1, y1] = findPoint(i - 0.5);
  const [x2, y2] = findPoint(i + 0.5);
  return { x, y, dx: (x2 - x1) / 3, dy: (y2 - y1) / 3 };
}

/** The control points of the thread's curve. It bends towards each in turn, but doesn't touch them. */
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

/** The point of the thread behind this many segments. */
function findPoint(segments: number): [x: number, y: number] {
  const at = 1 + (segments / SEGMENTS) * (PULLS.length - 3);
  let x = 0;
  let y = 0;
  PULLS.forEach((pull, i) => {
    const strength = getStrength(Math.abs(at - i));
    x += pull[0] * strength;
    y += pull[1] * strength;
  });
  return [x, y];
}

/** The weight of a control point at this distance, for a cubic B-spline. */
function getStrength(distance: number): number {
  if (distance >= 2) return 0;
  if (distance >= 1) return (2 - distance) ** 3 / 6;
  return (4 - 6 * distance ** 2 + 3 * distance ** 3) / 6;
}

/** The colours go once around the colour circle. Yellow is the lightest, as the eye expects. */
function getColor(i: number): string {
  const hue = 5 + (i / SEGMENTS) * 300;
  const lightness = 0.78 + 0.07 * Math.cos(((hue - 95) * Math.PI) / 180);
  return `oklch(${lightness} 0.12 ${hue})`;
}

function write(...numbers: number[]): string {
  return numbers.map((number) => Math.round(number * 10) / 10).join(' ');
}
