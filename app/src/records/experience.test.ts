/*
 * Checks the way from task lists to raw units, then to points by the difficulty, and on to levels.
 */
import { expect, test } from 'vitest';
import { isSyncInternalKey } from '../storage/isSyncInternalKey';
import {
  DEFAULT_XP_MULTIPLIER,
  LEGACY_XP_KEYS,
  levelForXp,
  rawXpUnits,
  shouldCelebrateLevelUp,
  totalXp,
  xpForLevel,
  xpProgressInLevel,
} from './experience';

const open = { id: 1, text: 'Tea' };
const done = { ...open, done: true };
const liked = { ...done, liked: true };

test('a finished task counts once, whether it is archived or not', () => {
  expect(rawXpUnits([done, open, liked, null], [])).toBe(20);
  // Each archived task counts as finished, even `open`: 3 × 10, plus 5 for the liked one. A like
  // in the active list adds nothing, hence 20 above.
  expect(rawXpUnits([open], [done, liked, open, null])).toBe(45);
  expect(rawXpUnits(null, undefined)).toBe(0);
});

// The 25 units are 10 for the finished task and 15 for the archived, liked one. Zero falls back to
// the default of 0.6.
test.each([
  [DEFAULT_XP_MULTIPLIER, 15],
  ['1', 25],
  [0, 15],
  ['hard', 15],
  // 12.5 before rounding.
  [0.5, 13],
])('a difficulty of %s makes 25 units %i points', (difficulty, points) => {
  expect(totalXp([done], [liked], difficulty)).toBe(points);
});

// The first levels cost 50, 60, 72, 86, 103 and 124 points, so level 5 starts at 371 and level 6
// at 495.
test.each([
  [0, 0, 0],
  [49, 0, 49],
  [50, 1, 0],
  [110, 2, 0],
  [494, 5, 123],
  [495, 6, 0],
])('%i points are level %i with %i towards the next', (xp, level, progress) => {
  expect([levelForXp(xp), xpProgressInLevel(xp)]).toEqual([level, progress]);
  expect(xpForLevel(10)).toBe(309);
});

test('a level that was reached by an easier difficulty alone is not celebrated', () => {
  const lifted = { previousRawXpUnits: 50, nextRawXpUnits: 60, previousLevel: 0, nextLevel: 1 };
  expect(shouldCelebrateLevelUp(lifted)).toBe(true);
  expect(shouldCelebrateLevelUp({ ...lifted, nextRawXpUnits: 50 })).toBe(false);
  expect(shouldCelebrateLevelUp({ ...lifted, nextLevel: 0 })).toBe(false);
});

test('the points that older versions stored are never imported or synced', () => {
  expect(LEGACY_XP_KEYS.every(isSyncInternalKey)).toBe(true);
});
