const COLORS = ['#6C63FF', '#FF6584', '#FFD93D', '#4ADE80', '#38BDF8'];
const DOTS = 100;
const SPREAD = 20;
const GRAVITY = 0.5;

type Particle = {
  x: number;
  y: number;
  vx: number;
  vy: number;
  color: string;
  size: number;
  /** In frames. */
  life: number;
};

export function createBurst(width: number, height: number): Particle[] {
  return Array.from({ length: DOTS }, () => ({
    x: width / 2,
    y: height / 2,
    vx: (Math.random() - 0.5) * SPREAD,
    // Most of them start upwards.
    vy: (Math.random() - 0.75) * SPREAD,
    color: COLORS[Math.floor(Math.random() * COLORS.length)] ?? '',
    size: Math.random() * 8 + 3,
    life: 100,
  }));
}

export function moveParticle(particle: Particle): Particle {
  const { x, y, vx, vy, size, life } = particle;
  return {
    ...particle,
    x: x + vx,
    y: y + vy,
    vy: vy + GRAVITY,
    size: size * 0.96,
    life: life - 1,
  };
}
