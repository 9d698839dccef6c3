import { clamp } from '../../utils/clamp';

/** What an action does to the user's energy. */
type EnergyEffect = { cost?: number; restore?: number };

export type EnergyStats = {
  /** Points for completed actions, up to 99. */
  hp: number;
  /** Energy, up to 100. */
  mp: number;
  /** The number of bright stars, and of all stars. */
  lit: number;
  total: number;
  /** The number of different actions that were done. */
  count: number;
};

/** Computes the points for a day. `sleep` and `mood` go from 0 (bad) to 2 (good). */
export function computeEnergyStats(
  sleep: number,
  mood: number,
  actionIds: Iterable<string>,
  effects: Readonly<Record<string, EnergyEffect>> = ENERGY_TABLE,
): EnergyStats {
  const [rest, feeling] = [readLevel(sleep), readLevel(mood)];
  const done = [...new Set(actionIds)].flatMap((id) =>
    Object.hasOwn(effects, id) ? (effects[id] ?? []) : [],
  );
  const count = done.length;
  const cost = done.reduce((sum, effect) => sum + readAmount(effect.cost), 0);
  const restore = done.reduce((sum, effect) => sum + readAmount(effect.restore), 0);

  // Each further action adds less, so that the first ones count most.
  const start = 15 + 5 * rest + 5 * feeling;
  const hp = Math.min(99, Math.round(start + (100 - start) * (1 - Math.exp(-count / 6))));
  const base = 25 + 20 * rest + 10 * feeling;
  const bonus = Math.min(24, (100 - base) * 0.6) * (1 - Math.exp(-restore / 32));
  const mp = Math.round(clamp(base + bonus - cost, 0, 100));

  const feelingStars = rest + feeling <= 1 ? 0 : rest + feeling >= 4 ? 2 : 1;
  const lit = feelingStars + count;
  return { hp, mp, lit, total: Math.max(3, lit), count };
}

export function energyAvatarExpression(sleep: number, mood: number, mp: number) {
  if (mood === 0) return 'sad';
  if (sleep === 0) return 'sleepy';
  if (mp < 40) return 'tired';
  return mood === 2 ? 'happy' : 'neutral';
}

const readLevel = (level: number) => clamp(Number.isFinite(level) ? level : 1, 0, 2);
const readAmount = (amount = 0) => (Number.isFinite(amount) ? Math.max(0, amount) : 0);
/** The effects of the actions that come with the application. The user's own have none. */
const ENERGY_TABLE = Object.fromEntries<EnergyEffect>([
  ...withEffect({ cost: 18 }, 'run strength'),
  ...withEffect({ cost: 14 }, 'pilates dance cycle swim'),
  ...withEffect({ cost: 8 }, 'walk yoga'),
  ...withEffect({ cost: 6 }, 'short'),
  ...withEffect({ cost: 4 }, 'stretch'),
  ...withEffect({ cost: 0 }, 'rest'),
  ...withEffect({ restore: 12 }, 'carbs'),
  ...withEffect({ restore: 4 }, 'drink'),
  ...withEffect(
    { restore: 8 },
    `iron vitaminC protein greens fiber fruit calcium magnesium salmon avocado leanMeat shellfish
    beans pepper kiwi citrus egg fish tofu broccoli leafyGreens oats brownRice potato wholeGrains
    berries apple milk yogurt fortifiedSoy calciumTofu pumpkinSeeds almond sardine`,
  ),
]);

function withEffect(effect: EnergyEffect, ids: string) {
  return ids.split(/\s+/).map((id) => [id, effect] as const);
}
