/** The thread's way from its loose end at the lower right, once around, to the curl over the face. */
const WAY = [
  [224, 208],
  [246, 178],
  [250, 128],
  [220, 78],
  [160, 54],
  [98, 66],
  [54, 112],
  [48, 172],
  [82, 228],
  [142, 252],
  [194, 232],
  [212, 186],
  [212, 140],
  [190, 106],
  [164, 106],
  [168, 128],
] as const;

const SEGMENTS = 64;

/** The mascot as a picture that can stand alone. */
export const NUBBLET_SVG = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="30 45 240 220" role="img" aria-label="Nubblet"><style>.rainbow-path{fill:none;stroke-linecap:round;stroke-linejoin:round}.rainbow-highlight{opacity:.3}.nubblet-eye-closed{display:none;fill:none;stroke:#40362f;stroke-width:6}@media(prefers-color-scheme:dark){.nubblet-eye-open{fill:#f5eee6}.nubblet-eye-closed{stroke:#f5eee6}}</style><g class="nubblet-body">${drawThread()}<circle class="nubblet-eye-open" cx="124" cy="158" r="6"/><circle class="nubblet-eye-open" cx="176" cy="158" r="6"/><path class="nubblet-eye-closed" d="M118 158h12M170 158h12"/></g></svg>`;

/** The thread alone, for pictures that bring a face and a style of their own. */
export const NUBBLET_BODY = `${NUBBLET_SVG.slice(
  NUBBLET_SVG.indexOf('</style>') + '</style>'.length,
  NUBBLET_SVG.indexOf('<circle class="nubblet-eye-open"'),
)}</g>`;

function drawThread(): string {
  let gradients = '';
  let segments = '';
  for (let i = 0; i < SEGMENTS; i++) {
    const [x1, y1, dx1, dy1] = findPoint(i);
    const [x2, y2, dx2, dy2] = findPoint(i + 1);
    gradients += `<linearGradient id="thread-1-${i}" gradientUnits="userSpaceOnUse" x1="${x1}" y1="${y1}" x2="${x2}" y2="${y2}"><stop stop-color="${getColor(i)}"/><stop offset="1" stop-color="${getColor(i + 1)}"/></linearGradient>`;
    segments += `<path stroke="url(#thread-1-${i})" stroke-width="7" d="M${x1} ${y1}C${x1 + dx1} ${y1 + dy1} ${x2 - dx2} ${y2 - dy2} ${x2} ${y2}"/>`;
  }
  return `<g class="rainbow-path"><defs>${gradients}</defs><g class="rainbow-base">${segments}</g></g>`;
}

function getColor(i: number): string {
  return `oklch(0.8 0.11 ${5 + (i / SEGMENTS) * 300})`;
}

/** A point of the smooth curve that the way's points pull, and a third of the step to the next one. */
function findPoint(i: number) {
  const at = (i / SEGMENTS) * (WAY.length - 1);
  const span = Math.min(Math.floor(at), WAY.length - 2);
  const t = at - span;
  const step = (WAY.length - 1) / SEGMENTS / 3;
  const follow = (axis: 0 | 1) => {
    const [a, b, c, d] = [-1, 0, 1, 2].map((offset) => getPull(span + offset, axis)) as [
      number,
      number,
      number,
      number,
    ];
    const position =
      ((1 - t) ** 3 * a +
        (3 * t ** 3 - 6 * t ** 2 + 4) * b +
        (-3 * t ** 3 + 3 * t ** 2 + 3 * t + 1) * c +
        t ** 3 * d) /
      6;
    const slope =
      (-((1 - t) ** 2) * a +
        (3 * t ** 2 - 4 * t) * b +
        (-3 * t ** 2 + 2 * t + 1) * c +
        t ** 2 * d) /
      2;
    return [position, slope * step] as const;
  };
  const [x, dx] = follow(0);
  const [y, dy] = follow(1);
  return [x, y, dx, dy] as const;
}

/** Beyond the ends the way is mirrored, so that the curve starts and ends on its last points. */
function getPull(i: number, axis: 0 | 1): number {
  const point = WAY[i]?.[axis];
  if (point !== undefined) return point;
  const [end, next] = i < 0 ? [0, 1] : [WAY.length - 1, WAY.length - 2];
  return 2 * (WAY[end]?.[axis] ?? 0) - (WAY[next]?.[axis] ?? 0);
}
