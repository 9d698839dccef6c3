type Point = readonly [x: number, y: number];

const SEGMENTS = 64;

/** Draws a twisted thread in all colours of the rainbow that sways from side to side. */
export function drawThread(): string {
  const rest = findJoints(0);
  const sway = [rest, findJoints(1), rest, findJoints(-1), rest];
  let gradients = '';
  let segments = '';
  for (let i = 0; i < SEGMENTS; i++) {
    const [, [x1, y1], [x2, y2]] = getNeighbours(rest, i);
    gradients += `<linearGradient id="thread-1-${i}" gradientUnits="userSpaceOnUse" x1="${round(x1)}" y1="${round(y1)}" x2="${round(x2)}" y2="${round(y2)}"><stop stop-color="${getColor(i)}"/><stop offset="1" stop-color="${getColor(i + 1)}"/></linearGradient>`;
    const width = round(6 + Math.sin((i / SEGMENTS) * Math.PI));
    const shapes = sway.map((joints) => drawSegment(getNeighbours(joints, i)));
    segments += `<path stroke="url(#thread-1-${i})" stroke-width="${width}" ${animate(shapes)}`;
  }
  const twists = sway.map((joints) =>
    joints
      .slice(3)
      .map((_, i) => drawTwist(getNeighbours(joints, i)))
      .join(''),
  );
  return `<g class="rainbow-path"><defs>${gradients}</defs><g class="rainbow-base">${segments}</g><path class="rainbow-highlight" stroke="#fff" stroke-width="2" ${animate(twists)}</g>`;
}

/** The points that pull the thread into shape: it bends towards each in turn and touches none. */
const PULLS: readonly Point[] = [
  [179, 251],
  [226, 215],
  [262, 138],
  [221, 68],
  [142, 48],
  [73, 83],
  [41, 156],
  [63, 234],
  [144, 257],
  [214, 220],
  [230, 134],
  [187, 80],
  [131, 96],
  [156, 160],
  [253, 30],
];

/** Where the segments meet, with one point more at either end to tell the direction there. */
function findJoints(lean: number): Point[] {
  return Array.from({ length: SEGMENTS + 3 }, (_, i) => {
    const at = 1 + ((i - 1) / SEGMENTS) * (PULLS.length - 3);
    let x = 0;
    let y = 0;
    PULLS.forEach((pull, j) => {
      const strength = getStrength(Math.abs(at - j));
      x += pull[0] * strength;
      y += pull[1] * strength;
    });
    return [x + lean * 0.035 * (250 - y), y + lean * 0.02 * (x - 150)];
  });
}

/** A cubic B-spline's weight of a point at this distance along the thread. */
function getStrength(distance: number): number {
  if (distance < 1) return (4 - 6 * distance ** 2 + 3 * distance ** 3) / 6;
  return Math.max(0, 2 - distance) ** 3 / 6;
}

function getNeighbours(joints: readonly Point[], i: number) {
  return joints.slice(i, i + 4) as unknown as readonly [Point, Point, Point, Point];
}

function drawSegment([before, start, end, after]: readonly [Point, Point, Point, Point]): string {
  const handle = (axis: 0 | 1) => [
    round(start[axis] + (end[axis] - before[axis]) / 6),
    round(end[axis] - (after[axis] - start[axis]) / 6),
  ];
  const [x1, x2] = handle(0);
  const [y1, y2] = handle(1);
  return `M${start.map(round)}C${x1} ${y1} ${x2} ${y2} ${end.map(round)}`;
}

function drawTwist([, start, end]: readonly [Point, Point, Point, Point]): string {
  const length = Math.hypot(end[0] - start[0], end[1] - start[1]) / 2;
  const x = (end[0] - start[0]) / length;
  const y = (end[1] - start[1]) / length;
  const middle = [(start[0] + end[0]) / 2, (start[1] + end[1]) / 2] as const;
  return `M${round(middle[0] - x + y)} ${round(middle[1] - y - x)}L${round(middle[0] + x - y)} ${round(middle[1] + y + x)}`;
}

/** The rest of a path's markup: its shape, and how that moves. */
function animate(shapes: readonly string[]): string {
  const spline = '.42 0 .58 1';
  return `d="${shapes[0]}"><animate attributeName="d" dur="6.4s" repeatCount="indefinite" calcMode="spline" keyTimes="0;.25;.5;.75;1" keySplines="${[spline, spline, spline, spline].join(';')}" values="${shapes.join(';')}"/></path>`;
}

/** Around the colour circle, and light where the eye expects light colours. */
function getColor(i: number): string {
  const hue = 5 + (i / SEGMENTS) * 300;
  const lightness = 0.79 + 0.07 * Math.cos(((hue - 95) * Math.PI) / 180);
  return `oklch(${lightness.toFixed(3)} 0.115 ${Math.round(hue)})`;
}

function round(value: number): number {
  return Math.round(value * 10) / 10;
}
