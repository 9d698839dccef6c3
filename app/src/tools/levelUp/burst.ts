const COLORS = ['#6C63FF', '#FF6584', '#FFD93D', '#4ADE80', '#38BDF8'];

type Particle = {
  x: number;
  y: number;
  vx: number;
  vy: number;
  gravity: number;
  color: string;
  size: number;
  /** In frames. */
  life: number;
};

export function createBurst(width: number, height: number, isCompact: boolean): Particle[] {
  const { count, spread, extraSize, ...shared } = isCompact
    ? { count: 28, y: height - 96, spread: 9, gravity: 0.32, extraSize: 5, life: 65 }
    : { count: 100, y: height / 2, spread: 20, gravity: 0.5, extraSize: 8, life: 100 };
  return Array.from({ length: count }, () => ({
    ...shared,
    x: width / 2,
    vx: (Math.random() - 0.5) * spread,
    // Most of them start upwards.
    vy: (Math.random() - 0.75) * spread,
    color: COLORS[Math.floor(Math.random() * COLORS.length)] ?? '',
    size: Math.random() * extraSize + 3,
  }));
}

export function moveParticle(particle: Particle): Particle {
  const { x, y, vx, vy, gravity, size, life } = particle;
  return {
    ...particle,
    x: x + vx,
    y: y + vy,
    vy: vy + gravity,
    size: size * 0.96,
    life: life - 1,
  };
}
