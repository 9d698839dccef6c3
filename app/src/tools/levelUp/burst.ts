const COLORS = ['#6C63FF', '#FF6584', '#FFD93D', '#4ADE80', '#38BDF8'];
const LARGE = { dots: 100, spread: 20, gravity: 0.5, growth: 8, life: 100 };
/** A smaller burst, which starts near the lower edge of a narrow window. */
const SMALL = { dots: 28, spread: 9, gravity: 0.32, growth: 5, life: 65 };

type Particle = {
  x: number;
  y: number;
  vx: number;
  vy: number;
  color: string;
  size: number;
  /** Added to the vertical speed in each frame. */
  gravity: number;
  /** The number of frames that are left. */
  life: number;
};

export function createBurst(width: number, height: number, isSmall: boolean): Particle[] {
  const { dots, spread, gravity, growth, life } = isSmall ? SMALL : LARGE;
  return Array.from({ length: dots }, () => ({
    x: width / 2,
    y: isSmall ? height - 96 : height / 2,
    vx: (Math.random() - 0.5) * spread,
    // Three out of four start upwards.
    vy: (Math.random() - 0.75) * spread,
    color: COLORS[Math.floor(Math.random() * COLORS.length)] ?? '',
    size: Math.random() * growth + 3,
    gravity,
    life,
  }));
}

export function moveParticle(particle: Particle): Particle {
  const { x, y, vx, vy, size, gravity, life } = particle;
  return {
    ...particle,
    x: x + vx,
    y: y + vy,
    vy: vy + gravity,
    size: size * 0.96,
    life: life - 1,
  };
}
