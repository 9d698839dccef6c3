/** The outline of the rail, which widens towards the edge of the screen. Drawn for the right edge. */
const EDGE_RAIL_PATH =
  'M64 0 C64 24 52 24 28 24 C12 24 0 36 0 52 L0 385 C0 401 12 413 28 413 C52 413 64 413 64 437 Z';
const OPEN_PATH = EDGE_RAIL_PATH.replace(' Z', '');

type EdgeRailShapeProps = {
  isLocating: boolean;
  /** Whether the rail is fully open and no longer moves. */
  isOpen: boolean;
};

/** The background of the rail, and a light that runs along its edge to help the user find it. */
export function EdgeRailShape({ isLocating, isOpen }: EdgeRailShapeProps) {
  return (
    <svg
      className="edge-rail-shape"
      viewBox="0 0 64 437"
      preserveAspectRatio="none"
      aria-hidden="true"
    >
      <defs>
        <filter id="edge-rail-grain">
          <feTurbulence
            type="fractalNoise"
            baseFrequency=".8"
            numOctaves="3"
            stitchTiles="stitch"
          />
        </filter>
        <clipPath id="edge-rail-outline">
          <path d={EDGE_RAIL_PATH} />
        </clipPath>
      </defs>
      <path className="edge-rail-paper" d={EDGE_RAIL_PATH} />
      {/* Removed instead of hidden, since Chromium would go on animating a hidden element. */}
      {isLocating && (
        <g className="edge-rail-location-glow" clipPath="url(#edge-rail-outline)">
          <path className="island-location-trail" pathLength={1} d={OPEN_PATH} />
          <path className="island-location-core" pathLength={1} d={OPEN_PATH} />
        </g>
      )}
      {/* This filter is too slow to be drawn in every frame while the rail changes its size. */}
      {isOpen && (
        <rect
          width="64"
          height="437"
          filter="url(#edge-rail-grain)"
          clipPath="url(#edge-rail-outline)"
          opacity=".035"
        />
      )}
    </svg>
  );
}
