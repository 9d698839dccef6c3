import { perObject } from './perObject';
import type { Task } from './task/task';
import { toNumber } from './toNumber';

type TaskList = readonly (Task | null)[] | null | undefined;

export const DEFAULT_XP_MULTIPLIER = 0.6;

/** Reads the difficulty: the factor by which finished work counts. */
export function readXpMultiplier(stored: unknown): number | undefined {
  const multiplier = toNumber(stored);
  return multiplier > 0 && multiplier <= 100 ? multiplier : undefined;
}

/**
 * Experience is counted from the task lists. Older versions stored it under these keys, which nothing
 * writes any more.
 */
export const LEGACY_XP_KEYS: readonly string[] = Object.freeze(['nefo-xp', 'nefo-xp-reset-at']);

export const isLegacyXpKey = (key: string) => LEGACY_XP_KEYS.includes(key);

/** The finished work, independent of the difficulty. Archiving a finished task doesn't change it. */
export function rawXpUnits(activeTasks: TaskList, archivedTasks: TaskList): number {
  const archived = listOf(archivedTasks);
  const done = countMarks(listOf(activeTasks)).done + archived.length;
  return done * 10 + countMarks(archived).liked * 5;
}

export function totalXp(
  activeTasks: TaskList,
  archivedTasks: TaskList,
  multiplier: unknown = DEFAULT_XP_MULTIPLIER,
): number {
  const difficulty = toNumber(multiplier) || DEFAULT_XP_MULTIPLIER;
  return Math.round(rawXpUnits(activeTasks, archivedTasks) * difficulty);
}

/** The points between this level and the next. */
export const xpForLevel = (level: number) => Math.floor(50 * 1.2 ** level);

export const levelForXp = (xp: number) => climb(xp).level;

/** The points since the last level. */
export const xpProgressInLevel = (xp: number) => climb(xp).rest;

type LevelChange = {
  previousRawXpUnits: number;
  nextRawXpUnits: number;
  previousLevel: number;
  nextLevel: number;
};

/**
 * Whether to celebrate a new level: only if it was reached by finished work, not by an easier
 * difficulty.
 */
export function shouldCelebrateLevelUp(change: LevelChange): boolean {
  return (
    change.nextRawXpUnits > change.previousRawXpUnits && change.nextLevel > change.previousLevel
  );
}

function climb(xp: number): { level: number; rest: number } {
  let level = 0;
  let rest = xp;
  while (rest >= xpForLevel(level)) rest -= xpForLevel(level++);
  return { level, rest };
}

/** Counted once for each list, since a change replaces only one of the two, and they are long. */
const countMarks = perObject((tasks: readonly (Task | null)[]) => ({
  done: tasks.filter((task) => task?.done).length,
  liked: tasks.filter((task) => task?.liked).length,
}));

function listOf(tasks: TaskList): readonly (Task | null)[] {
  return Array.isArray(tasks) ? tasks : [];
}
